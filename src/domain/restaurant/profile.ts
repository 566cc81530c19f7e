import { apiClient } from '@/server/http/client';
import { AuthSessionManager } from '@/server/session/AuthSessionManager';
import { useAuthStore } from '@/server/session/authStore';
import { restaurantOf } from '@/server/session/authUser';
import { restaurantDisplayFromUser } from '@/server/session/normalizeAuthUser';
import type { AuthRestaurant } from '@/server/session/user';
import { isRecord } from '@/utils/serverValues';

/** Fetches the restaurant's record when the signed-in user lacks its name or logo. Never fails. */
export async function enrichUserRestaurantProfile(): Promise<void> {
  const { user, isAuthenticated } = useAuthStore.getState();
  const { name, logoUri } = restaurantDisplayFromUser(user);
  if (!isAuthenticated || !user || (name && logoUri)) return;

  const sessionId = AuthSessionManager.getSessionId();
  const reply = await apiClient.get('/restaurant', { __skipSessionLogout: true }).catch(() => null);
  const record = extractRestaurantRecordFromApi(reply?.data);
  // The user may have been refreshed since, or have signed out.
  const { user: present, setUser } = useAuthStore.getState();
  if (!record || !present || AuthSessionManager.getSessionId() !== sessionId) return;

  const known = restaurantOf(present);
  const settings = { ...known?.settings, ...record.settings };
  setUser({ ...present, restaurant: known ? { ...known, ...record, settings } : record });
}

/** The restaurant's record in a reply to GET /restaurant; null when it holds none. */
export function extractRestaurantRecordFromApi(body: unknown): AuthRestaurant | null {
  const data = isRecord(body) ? body.data : null;
  if (!isRecord(data)) return null;
  const inner = isRecord(data.data) ? data.data : {};
  const isRestaurant = ({ _id, name, logo }: Record<string, unknown>) =>
    _id != null || typeof name === 'string' || logo != null;
  const found = [data.restaurant, inner.restaurant, isRestaurant(inner) && inner, isRestaurant(data) && data];
  return found.find(isRecord) ?? null;
}
