import type { AxiosRequestConfig, AxiosResponse } from 'axios';
import { withMeant } from '@/server/cache/overlay';
import { apiClient } from '@/server/http/client';
import { isOfflineQueuedError } from '@/server/http/errors';
import { readWithWrites, writeKnownToReads } from '@/server/offline/writesDuringRead';
import { useAuthStore } from '@/server/session/authStore';
import { restaurantIdOf, restaurantOf } from '@/server/session/authUser';
import { restaurantDisplayFromUser } from '@/server/session/normalizeAuthUser';
import type { AuthRestaurant, RestaurantSettings } from '@/server/session/user';
import { entityId } from '@/utils/ids';
import { isRecord, membersOf } from '@/utils/serverValues';
import { RESTAURANT } from './readRestaurant';

/*
 * The one way to the restaurant's record. The signed-in user carries a copy of it, from which all screens and bills read;
 * whatever the server says about the restaurant goes into that copy.
 */

const RECORD = '/restaurant';

/** Reads the record anew; null when the reply holds none. */
export const fetchRestaurant = (options?: AxiosRequestConfig): Promise<AuthRestaurant | null> =>
  takeOver(() => apiClient.get(RECORD, options));

/**
 * Saves members of the record (with a logo as a form) and resolves with the server's whole record. Settings that aren't
 * sent stay as they are. Nothing changes on the device before the server has accepted it, or it waits for the network.
 */
export async function saveRestaurant(
  change: Partial<AuthRestaurant> | FormData,
  options?: AxiosRequestConfig,
): Promise<AuthRestaurant | null> {
  const members = change instanceof FormData ? {} : { ...change };
  const put = () => apiClient.put(RECORD, change, options);
  const patch = patchForThisUser();
  try {
    return await takeOver(() => writeKnownToReads(RECORD, members, put));
  } catch (error) {
    // A form with a picture never waits.
    if (isOfflineQueuedError(error)) patch((known) => merge(known, change as AuthRestaurant));
    throw error;
  }
}

/**
 * Takes the server's record into the user's copy. Members whose changes haven't reached the server yet stay as they were
 * set.
 */
async function takeOver(ask: () => Promise<AxiosResponse>): Promise<AuthRestaurant | null> {
  const patch = patchForThisUser();
  const { reply, writes } = await readWithWrites(RECORD, ask);
  const record = extractRestaurantRecordFromApi(reply.data);
  const newer: RestaurantSettings = Object.assign({}, ...writes.map(({ settings }) => settings));
  if (record) patch((known) => merge(known, withMeant([RESTAURANT], record), newer));
  return record;
}

/**
 * For a switch or choice that saves by itself: it shows at once, and goes back when the server refuses or can't be reached.
 * A change that may wait for the network (`__skipOfflineQueue: false`) stays. Resolves with the server's whole record.
 */
export async function saveSettingsAtOnce(
  change: RestaurantSettings,
  options?: AxiosRequestConfig,
): Promise<AuthRestaurant | null> {
  const before = restaurantOf(useAuthStore.getState().user)?.settings;
  const patch = patchForThisUser();
  patch((known) => ({ ...known, settings: { ...known.settings, ...change } }));
  try {
    // Without a network it fails: nobody expects the restaurant's settings to change hours later.
    return await saveRestaurant(
      { settings: change },
      { timeout: 8_000, __skipOfflineQueue: true, ...options },
    );
  } catch (error) {
    if (!isOfflineQueuedError(error)) {
      patch((known) => ({ ...known, settings: withoutChange(known.settings, change, before) }));
    }
    throw error;
  }
}

/** Undoes a change, but not where something was set again since. */
function withoutChange(
  settings: RestaurantSettings = {},
  change: RestaurantSettings,
  before: RestaurantSettings | undefined,
): RestaurantSettings {
  const old = Object.keys(change)
    .filter((key) => settings[key] === change[key])
    .map((key) => [key, before?.[key]]);
  return { ...settings, ...Object.fromEntries(old) };
}

/** Changes the signed-in user's copy of the record; does nothing once somebody else has signed in. */
function patchForThisUser() {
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
  newer?: RestaurantSettings,
): AuthRestaurant => ({
  ...known,
  ...record,
  settings: { ...known.settings, ...record.settings, ...newer },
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
  const { data } = membersOf(body);
  if (!isRecord(data)) return null;
  const inner = membersOf(data.data);
  const isRestaurant = ({ _id, name, logo, settings }: Record<string, unknown>) =>
    _id != null || typeof name === 'string' || logo != null || isRecord(settings);
  const found = [data.restaurant, inner.restaurant, isRestaurant(inner) && inner, isRestaurant(data) && data];
  return found.find(isRecord) ?? null;
}
