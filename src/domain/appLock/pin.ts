import { ids } from '@/platform/ids';
import { secureStore } from '@/platform/secureStore';
import { askTwice } from '@/utils/askTwice';

const SALT_KEY = 'tavolex.applock.pinSalt.v1';
const DIGEST_KEY = 'tavolex.applock.pinHash.v1';

const hashPin = (pin: string, salt: string): Promise<string> => ids.sha256Hex(`${salt}:${pin}`);

interface StoredPin {
  /** More than one only where a change of the PIN failed or was cut short. */
  salts: string[];
  digest: string;
}

async function readStoredPin(): Promise<StoredPin | null> {
  const [salt, digest] = await Promise.all(
    [SALT_KEY, DIGEST_KEY].map((key) => askTwice(() => secureStore.get(key))),
  );
  return salt && digest ? { salts: salt.split(' '), digest } : null;
}

/**
 * Stores a digest of the PIN. Nobody gets in again without a PIN that verifies, so at every moment the old or the new one
 * does: until the new digest is written, the old salt is kept beside the new one.
 */
export async function setAppPin(pin: string): Promise<void> {
  const before = await readStoredPin();
  const salt = ids.uuid();
  const digest = await hashPin(pin, salt);
  await secureStore.set(SALT_KEY, [salt, ...(before?.salts ?? [])].join(' '));
  try {
    await secureStore.set(DIGEST_KEY, digest);
  } catch (error) {
    if (!before) await clearAppPin();
    throw error;
  }
  // If this fails, the old salt stays beside the new one, which does no harm.
  if (before) await secureStore.set(SALT_KEY, salt).catch(() => undefined);
}

/** False also when the device can't read what it has stored. */
export async function verifyAppPin(pin: string): Promise<boolean> {
  try {
    const stored = await readStoredPin();
    const digests = await Promise.all((stored?.salts ?? []).map((salt) => hashPin(pin, salt)));
    return digests.some((digest) => digest === stored?.digest);
  } catch {
    return false;
  }
}

export const isAppPinSet = (): Promise<boolean> => readStoredPin().then(Boolean, () => false);

/** Never fails. */
export async function clearAppPin(): Promise<void> {
  await Promise.allSettled([secureStore.remove(DIGEST_KEY), secureStore.remove(SALT_KEY)]);
}
