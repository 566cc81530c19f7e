import type { AxiosRequestConfig } from 'axios';
import type { RestaurantBillingSettings } from '@/domain/billing/billingSettings';
import type { BillMessagePreset } from '@/domain/billing/billMessages';
import { useFreshQuery } from '@/server/cache/useFreshQuery';
import { idempotencyHeadersForKey } from '@/server/http/idempotency';
import { useAuthStore } from '@/server/session/authStore';
import { restaurantOf } from '@/server/session/authUser';
import type { AuthRestaurant } from '@/server/session/user';
import { msSince } from '@/utils/msSince';
import { withTimeout } from '@/utils/withTimeout';
import { kotQuickTextsOf, normalizeKotQuickTexts } from './kotQuickTexts';
import { fetchRestaurant, saveRestaurant, saveSettingsAtOnce } from './profile';
import { RESTAURANT } from './readRestaurant';

/** Short, for somebody looks at the screen and waits. */
const SAVE_LIMIT_MS = 8_000;

/** When the restaurant's settings were last read from the server, in milliseconds since the epoch. */
let refreshedAt = 0;
let refreshing: Promise<void> | null = null;
let refreshingSince = 0;

/** Takes over what the server says about taxes, numbers and bill texts. Never fails: bills then go by what is known. */
export async function refreshRestaurantBillingFromApi(options?: AxiosRequestConfig): Promise<void> {
  const record = await fetchRestaurant(options).catch(() => null);
  if (record) refreshedAt = Date.now();
}

/**
 * Before a bill: waits a moment for the newest settings when they were not read lately. If the server didn't answer in time,
 * the next bill doesn't wait for the same request again.
 */
export async function ensureRestaurantBillingFreshForPrint({
  maxAgeMs = 20_000,
  timeoutMs = 2_500,
} = {}): Promise<void> {
  if (msSince(refreshedAt) < maxAgeMs) return;
  if (!refreshing) refreshingSince = Date.now();
  refreshing ??= refreshRestaurantBillingFromApi({ __goesAtOnce: true }).finally(() => {
    refreshing = null;
  });
  const leftMs = Math.max(0, refreshingSince + timeoutMs - Date.now());
  await withTimeout(refreshing, leftMs, () => new Error('The settings came too late')).catch(() => undefined);
}

/**
 * Saves taxes, numbers and texts of bills for the whole restaurant. Without a network it fails: sent two days later, it
 * would undo what was set since.
 */
export function updateRestaurantBillingSettings(
  patch: RestaurantBillingSettings,
  key?: string,
): Promise<AuthRestaurant | null> {
  const { gstEnabled } = patch;
  return saveRestaurant(
    { settings: { ...patch, ...(gstEnabled !== undefined && { includeGST: gstEnabled }) } },
    { timeout: SAVE_LIMIT_MS, __skipOfflineQueue: true, headers: idempotencyHeadersForKey(key) },
  );
}

/** Puts a quick text into the list, or takes it out, as the server has the list now: other tablets change it too. */
export async function changeKotQuickTexts(change: (texts: string[]) => string[]): Promise<void> {
  const restaurant = await fetchRestaurant({ timeout: SAVE_LIMIT_MS, __goesAtOnce: true });
  if (!restaurant) throw new Error('');
  const kotQuickTexts = normalizeKotQuickTexts(change(kotQuickTextsOf(restaurant)));
  await updateRestaurantBillingSettings({ kotQuickTexts });
}

/** Shows at once. Unlike the other settings, a greeting may wait for the network: nothing depends on it. */
export const saveBillMessagePreset = (billMessagePreset: BillMessagePreset, key: string) =>
  saveSettingsAtOnce(
    { billMessagePreset },
    { __skipOfflineQueue: false, headers: idempotencyHeadersForKey(key) },
  );

/** The record for a form; without an answer as this device knows it. */
export const useFreshRestaurant = () =>
  useFreshQuery({
    queryKey: [RESTAURANT, 'record'],
    async queryFn() {
      const known = restaurantOf(useAuthStore.getState().user) ?? {};
      return (await fetchRestaurant({ timeout: 5_000 }).catch(() => null)) ?? known;
    },
  });
