import { randomBytes, scrypt, timingSafeEqual } from 'node:crypto';
import { promisify } from 'node:util';

const derive = promisify(scrypt) as (password: string, salt: Buffer, length: number) => Promise<Buffer>;

/** "salt:key", both in hexadecimal. */
export async function hashPassword(password: string): Promise<string> {
  const salt = randomBytes(16);
  return `${salt.toString('hex')}:${(await derive(password, salt, 32)).toString('hex')}`;
}

/** Takes as long for an unknown account (no hash) as for a known one, so that the time tells nothing. */
export async function isPassword(hash: string | undefined, password: string): Promise<boolean> {
  const [salt = '', key = ''] = (hash ?? '').split(':');
  const derived = await derive(password, Buffer.from(salt, 'hex'), 32);
  const stored = Buffer.from(key, 'hex');
  return stored.length === derived.length && timingSafeEqual(stored, derived);
}
