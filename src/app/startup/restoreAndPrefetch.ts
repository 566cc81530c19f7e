import { useBusinessDayStore } from '@/domain/businessDay/businessDayStore';
import { prefetchPosBillingCaches } from '@/domain/menu/catalogue';
import { enrichUserRestaurantProfile } from '@/domain/restaurant/profile';
import { prefetchPosTablesCache } from '@/domain/tables/useTables';
import { useAuthStore } from '@/server/session/authStore';
import { isKitchenStaffUser } from '@/server/session/roles';
import { queryClient } from './queryClient';

/**
 * Gives whoever is signed in their screens at once: what the device keeps, and then what the server has. Nobody waits for
 * it, and what fails is loaded by the screens themselves.
 */
export function restoreAndPrefetch(restaurantId: string): void {
  // The recovery that each start begins with asks the server for the day.
  void useBusinessDayStore.getState().hydrateFromCache();
  void enrichUserRestaurantProfile();
  // Cooks don't sell.
  if (isKitchenStaffUser(useAuthStore.getState().user)) return;
  void prefetchPosBillingCaches(queryClient, restaurantId);
  void prefetchPosTablesCache(queryClient);
}
