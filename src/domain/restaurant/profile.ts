import type { AxiosRequestConfig } from 'axios';
import { apiClient } from '@/server/http/client';
import { useAuthStore } from '@/server/session/authStore';
import { restaurantIdOf, restaurantOf } from '@/server/session/authUser';
import { restaurantDisplayFromUser } from '@/server/session/normalizeAuthUser';
import type { AuthRestaurant, RestaurantSettings } from '@/server/session/user';
import { entityId } from '@/utils/ids';
import { isRecord } from '@/utils/serverValues';

/*
 * The one way to the restaurant's record. The signed-in user carries a copy of it, from which all screens and bills read;
 * whatever the server says about the restaurant goes into that copy.
 */

/** Reads the record anew; null when the reply holds none. */
export async function fetchRestaurant(options?: AxiosRequestConfig): Promise<AuthRestaurant | null> {
  const patch = patchForThisUser();
  const reply = await apiClient.get('/restaurant', options);
  const record = extractRestaurantRecordFromApi(reply.data);
  if (record) patch((known) => merge(known, record));
  return record;
}

/**
 * Saves members of the record (with a logo as a form) and resolves with the server's whole record. Settings that aren't
 * sent stay as they are. Nothing changes on the device before the server has accepted it.
 */
export async function saveRestaurant(
  change: Partial<AuthRestaurant> | FormData,
  options?: AxiosRequestConfig,
): Promise<AuthRestaurant | null> {
  const patch = patchForThisUser();
  const reply = await apiClient.put('/restaurant', change, options);
  const record = extractRestaurantRecordFromApi(reply.data);
  const settings = change instanceof FormData ? undefined : change.settings;
  if (record) patch((known) => merge(known, record, settings));
  return record;
}

/** Changes the signed-in user's copy of the record; does nothing once somebody else has signed in. */
export function patchForThisUser() {
  const userId = entityId(useAuthStore.getState().user);
  return (change: (known: AuthRestaurant) => AuthRestaurant): void => {
    const { user, setUser } = useAuthStore.getState();
    if (!user || entityId(user) !== userId) return;
    const id = restaurantIdOf(user);
    setUser({ ...user, restaurant: change(restaurantOf(user) ?? (id ? { _id: id } : {})) });
  };
}

const merge = (
  known: AuthRestaurant,
  record: AuthRestaurant,
  saved?: RestaurantSettings,
): AuthRestaurant => ({
  ...known,
  ...record,
  settings: { ...known.settings, ...record.settings, ...saved },
});

/** Fetches the record when the signed-in user lacks its name or logo. Never fails. */
export async function enrichUserRestaurantProfile(): Promise<void> {
  const { user, isAuthenticated } = useAuthStore.getState();
  const { name, logoUri } = restaurantDisplayFromUser(user);
  if (!isAuthenticated || !user || (name && logoUri)) return;
  await fetchRestaurant({ __skipSessionLogout: true }).catch(() => undefined);
}

/** The record in a reply of /restaurant, which wraps it in several ways. */
function extractRestaurantRecordFromApi(body: unknown): AuthRestaurant | null {
  const data = isRecord(body) ? body.data : null;
  if (!isRecord(data)) return null;
  const inner = isRecord(data.data) ? data.data : {};
  const isRestaurant = ({ _id, name, logo, settings }: Record<string, unknown>) =>
    _id != null || typeof name === 'string' || logo != null || isRecord(settings);
  const found = [data.restaurant, inner.restaurant, isRestaurant(inner) && inner, isRestaurant(data) && data];
  return found.find(isRecord) ?? null;
}
