import { storage } from '@/platform/storage';
import { askTwice } from '@/utils/askTwice';
import { parseJson } from '@/utils/parseJson';
import type { AuthUser } from './user';

const CACHED_USER_KEY = 'tavolex_cached_user_json_v1';

let userJson: string | null = null;

/** The signed-in user as last stored on this device; null when there is none or the text is unreadable. */
export const getCachedUser = () => parseJson(userJson) as AuthUser | null;

/** In memory at once, on the device when it resolves. */
export async function persistCachedUserJson(json: string | null): Promise<void> {
  userJson = json;
  await (json ? storage.setItem(CACHED_USER_KEY, json) : storage.removeItem(CACHED_USER_KEY));
}

/** In memory at once, on the device in the background. If that fails, the next start needs one more request. */
export function setCachedUserJson(json: string | null): void {
  persistCachedUserJson(json).catch(() => undefined);
}

export function clearCachedUser(): void {
  setCachedUserJson(null);
}

/** Reads the stored user into memory; what cannot be read, also when asked again, counts as none. */
export async function loadCachedUser(): Promise<void> {
  const stored = await askTwice(() => storage.getItem(CACHED_USER_KEY)).catch(() => null);
  userJson = stored?.trim() && stored !== 'undefined' ? stored : null;
}
