import { secureStore } from '@/platform/secureStore';
import { digitsOf } from '@/utils/phoneNumbers';

const KEY = 'tavolex_auth_last_phone_digits';

const firstTenDigits = (text: string | null): string => digitsOf(text).slice(0, 10);

/** The mobile number that last signed up on this device; '' when there is none or it can't be read. */
export async function loadRememberedPhoneDigits(): Promise<string> {
  return firstTenDigits(await secureStore.get(KEY).catch(() => null));
}

/** Keeps a number of at least ten digits. Never fails: it only saves typing later. */
export async function saveRememberedPhoneDigits(typedMobile: string): Promise<void> {
  const digits = firstTenDigits(typedMobile);
  if (digits.length === 10) await secureStore.set(KEY, digits).catch(() => undefined);
}
