import type { RestaurantBillingSettings } from '@/domain/billing/billingSettings';
import type { AuthRestaurant } from '@/server/session/user';
import { withTimeout } from '@/utils/withTimeout';
import { fetchRestaurant, saveRestaurant } from './profile';

/** When the restaurant's settings were last read from the server, in milliseconds since the epoch. */
let refreshedAt = 0;
let refreshing: Promise<void> | null = null;

/** Takes over what the server says about taxes, numbers and bill texts. Never fails: bills then go by what is known. */
export async function refreshRestaurantBillingFromApi(): Promise<void> {
  const record = await fetchRestaurant().catch(() => null);
  if (record) refreshedAt = Date.now();
}

/** Before a bill: waits a moment for the newest settings when they were not read lately. */
export async function ensureRestaurantBillingFreshForPrint({
  maxAgeMs = 20_000,
  timeoutMs = 2_500,
} = {}): Promise<void> {
  if (Date.now() - refreshedAt < maxAgeMs) return;
  refreshing ??= refreshRestaurantBillingFromApi().finally(() => {
    refreshing = null;
  });
  await withTimeout(refreshing, timeoutMs, () => new Error('The settings came too late')).catch(
    () => undefined,
  );
}

/** Saves taxes, numbers and texts of bills for the whole restaurant. */
export function updateRestaurantBillingSettings(
  patch: RestaurantBillingSettings,
): Promise<AuthRestaurant | null> {
  const { gstEnabled } = patch;
  return saveRestaurant({
    settings: { ...patch, ...(gstEnabled !== undefined && { includeGST: gstEnabled }) },
  });
}
