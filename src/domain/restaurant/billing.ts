import type { RestaurantBillingSettings } from '@/domain/billing/billingSettings';
import { apiClient } from '@/server/http/client';
import { useAuthStore } from '@/server/session/authStore';
import { restaurantOf } from '@/server/session/authUser';
import type { AuthRestaurant } from '@/server/session/user';
import { entityId } from '@/utils/ids';
import { isRecord } from '@/utils/serverValues';
import { withTimeout } from '@/utils/withTimeout';

/** When the restaurant's settings were last read from the server, in milliseconds since the epoch. */
let refreshedAt = 0;
let refreshing: Promise<void> | null = null;

/** Changes the signed-in user's restaurant, unless somebody else has signed in since. */
function changeRestaurant(
  userId: string,
  change: (restaurant: AuthRestaurant) => Partial<AuthRestaurant>,
): boolean {
  const { user, setUser } = useAuthStore.getState();
  const restaurant = restaurantOf(user);
  if (!user || !restaurant || entityId(user) !== userId) return false;
  setUser({ ...user, restaurant: { ...restaurant, ...change(restaurant) } });
  return true;
}

const signedInUserId = () => entityId(useAuthStore.getState().user);

/** Takes over what the server says about taxes, numbers and bill texts. Never fails: bills then go by what is known. */
export async function refreshRestaurantBillingFromApi(): Promise<void> {
  const userId = signedInUserId();
  const reply = await apiClient.get('/restaurant').catch(() => null);
  const record: unknown = reply?.data?.data;
  if (!isRecord(record)) return;

  const isTaken = changeRestaurant(userId, (restaurant) => {
    const sent: RestaurantBillingSettings = isRecord(record.settings) ? record.settings : {};
    const settings: RestaurantBillingSettings = { ...restaurant.settings, ...sent };
    const gstNumber = record.gstNumber || sent.gstNumber;
    const includeGST =
      settings.gstEnabled != null
        ? Boolean(settings.gstEnabled)
        : settings.includeGST != null
          ? settings.includeGST !== false
          : restaurant.includeGST;
    return {
      settings,
      ...(gstNumber ? { gstNumber: String(gstNumber) } : {}),
      ...(includeGST !== undefined && { includeGST }),
    };
  });
  if (isTaken) refreshedAt = Date.now();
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

/** Saves settings for the whole restaurant. Nothing changes on the device before the server has accepted them. */
export async function updateRestaurantBillingSettings(patch: RestaurantBillingSettings): Promise<unknown> {
  const userId = signedInUserId();
  const { gstEnabled } = patch;
  const settings = { ...patch, ...(gstEnabled !== undefined && { includeGST: gstEnabled }) };
  const reply = await apiClient.put('/restaurant', { settings });
  const data: unknown = reply.data?.data;
  if (data) {
    changeRestaurant(userId, (restaurant) => ({
      settings: { ...restaurant.settings, ...patch },
      includeGST: gstEnabled ?? patch.includeGST ?? restaurant.includeGST,
    }));
  }
  return data;
}
