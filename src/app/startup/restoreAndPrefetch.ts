import { useBusinessDayStore } from '@/domain/businessDay/businessDayStore';
import { enrichUserRestaurantProfile } from '@/domain/restaurant/profile';
import { AuthSessionManager } from '@/server/session/AuthSessionManager';
import { useAuthStore } from '@/server/session/authStore';
import { getRestaurantId } from '@/server/session/authUser';
import { withTimeout } from '@/utils/withTimeout';
import { queryClient } from './queryClient';
import { rootSlots } from './slots';

const PROFILE_MS = 3000;

/** Each caller goes on without the result: a failure only means that a screen loads its data itself. */
const ignoringFailure = (work: Promise<unknown> | undefined) => work?.catch(() => undefined);

/**
 * Gives whoever was signed in before the start their screens at once: first what the device keeps, then what the server
 * has. Nobody waits for it.
 */
export async function restoreAndPrefetch(): Promise<void> {
  const { isAuthenticated, user } = useAuthStore.getState();
  if (!isAuthenticated || !user) return;
  const restaurantId = getRestaurantId(user);
  const { hydrateFromCache, fetchCurrentDay } = useBusinessDayStore.getState();
  void hydrateFromCache();
  if (restaurantId) void ignoringFailure(rootSlots.hydrateMenuBillingCache?.(queryClient, restaurantId));

  const sessionId = AuthSessionManager.getSessionId();
  const tooLate = () => new Error('The restaurant took too long');
  await ignoringFailure(withTimeout(enrichUserRestaurantProfile(), PROFILE_MS, tooLate));
  if (!restaurantId) return;
  await ignoringFailure(AuthSessionManager.ensureFreshAccessToken());
  // Somebody else would fill this restaurant's cache with the menu of theirs.
  if (AuthSessionManager.getSessionId() !== sessionId) return;
  void ignoringFailure(rootSlots.prefetchPosBillingCaches?.(queryClient, restaurantId));
  void ignoringFailure(rootSlots.prefetchPosTablesCache?.(queryClient));
  void fetchCurrentDay({ ensure: false });
}
