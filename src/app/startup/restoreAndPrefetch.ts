import { useBusinessDayStore } from '@/domain/businessDay/businessDayStore';
import { prefetchPosBillingCaches } from '@/domain/menu/catalogue';
import { enrichUserRestaurantProfile } from '@/domain/restaurant/profile';
import { prefetchPosTablesCache } from '@/domain/tables/useTables';
import { useAuthStore } from '@/server/session/authStore';
import { isKitchenStaffUser } from '@/server/session/roles';
import { queryClient } from './queryClient';

/**
 * Fills the first screens at once with what the device has stored, then with news from the server. Nothing waits for
 * it: if a load fails here, the screen that needs it loads it again.
 */
export function restoreAndPrefetch(restaurantId: string): void {
  // Only from the device: the recovery at each start asks the server for the business day anyway.
  void useBusinessDayStore.getState().hydrateFromCache();
  void enrichUserRestaurantProfile();
  // Kitchen staff have no billing screen.
  if (isKitchenStaffUser(useAuthStore.getState().user)) return;
  void prefetchPosBillingCaches(queryClient, restaurantId);
  void prefetchPosTablesCache(queryClient);
}
