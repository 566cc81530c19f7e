import { createHmac, randomBytes, timingSafeEqual } from 'node:crypto';

/** What an access token says. Times are in seconds. */
export interface Claims {
  /** User, restaurant and session. */
  sub: string;
  rid: string;
  sid: string;
  iat: number;
  exp: number;
  /** Rises with every token, so that earlier ones can be withdrawn. */
  serial: number;
}

/** New at each start: a token of another run is never valid. */
const secret = randomBytes(32);

const encode = (value: unknown) => Buffer.from(JSON.stringify(value)).toString('base64url');
const sign = (text: string) => createHmac('sha256', secret).update(text).digest();

const header = encode({ alg: 'HS256', typ: 'JWT' });

export function signToken(claims: Claims): string {
  const content = `${header}.${encode(claims)}`;
  return `${content}.${sign(content).toString('base64url')}`;
}

/** The claims of a token that this server signed, also of an expired one. */
export function readToken(token: string): Claims | undefined {
  const [head, claims, signature, ...rest] = token.split('.');
  if (head !== header || !claims || !signature || rest.length > 0) return undefined;
  const expected = sign(`${head}.${claims}`);
  const given = Buffer.from(signature, 'base64url');
  if (given.length !== expected.length || !timingSafeEqual(given, expected)) return undefined;
  return JSON.parse(Buffer.from(claims, 'base64url').toString());
}
