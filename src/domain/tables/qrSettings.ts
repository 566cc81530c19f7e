import { patchForThisUser, saveRestaurant } from '@/domain/restaurant/profile';
import { useAuthStore } from '@/server/session/authStore';
import { restaurantOf } from '@/server/session/authUser';
import type { RestaurantSettings } from '@/server/session/user';
import { readText } from '@/utils/serverValues';

/** How guests order by the code on their table. The settings are the restaurant's and travel in the signed-in user. */
export interface TableQrSettings {
  /** Every device that sees a guest's order accepts it at once. */
  autoAcceptTableQrOrders: boolean;
  /** With shared seating each guest has an order and a bill of their own; else all at a table share one. */
  qrOrderMode: 'SHARED_SEATING' | 'SINGLE_ORDER_PER_TABLE';
}

export function tableQrSettingsFromUser(): TableQrSettings {
  const settings = restaurantOf(useAuthStore.getState().user)?.settings;
  const isShared = readText(settings?.qrOrderMode) === 'SHARED_SEATING';
  return {
    autoAcceptTableQrOrders: settings?.autoAcceptTableQrOrders === true,
    qrOrderMode: isShared ? 'SHARED_SEATING' : 'SINGLE_ORDER_PER_TABLE',
  };
}

export const isSharedSeatingQrMode = () => tableQrSettingsFromUser().qrOrderMode === 'SHARED_SEATING';
export const isAutoAcceptTableQrEnabled = () => tableQrSettingsFromUser().autoAcceptTableQrOrders;
/** Whether staff are asked about a guest's order at all. */
export const shouldAutoAcceptGuestQrOnArrival = isAutoAcceptTableQrEnabled;

/**
 * Changes settings of the restaurant: on the screen at once, back again when the server refuses or can't be reached.
 * Resolves with the server's record of the restaurant.
 */
export async function updateRestaurantTableQrSettings(patch: Partial<RestaurantSettings>): Promise<unknown> {
  const before = restaurantOf(useAuthStore.getState().user)?.settings;
  const patchRestaurant = patchForThisUser();
  patchRestaurant((known) => ({ ...known, settings: { ...known.settings, ...patch } }));
  try {
    // Nobody expects the tables to change their ways hours later.
    return await saveRestaurant({ settings: patch }, { timeout: 8_000, __skipOfflineQueue: true });
  } catch (error) {
    patchRestaurant((known) => ({ ...known, settings: withoutPatch(known.settings, patch, before) }));
    throw error;
  }
}

/** What was changed again since stays. */
function withoutPatch(
  settings: RestaurantSettings = {},
  patch: Partial<RestaurantSettings>,
  before: RestaurantSettings | undefined,
): RestaurantSettings {
  const old = Object.keys(patch)
    .filter((key) => settings[key] === patch[key])
    .map((key) => [key, before?.[key]]);
  return { ...settings, ...Object.fromEntries(old) };
}
