import { saveSettingsAtOnce } from '@/domain/restaurant/profile';
import { useAuthStore } from '@/server/session/authStore';
import { restaurantOf } from '@/server/session/authUser';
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

const KNOWN_FOR_MS = 60_000;

/**
 * Before this device accepts a guest's order unasked: somebody may have switched that off on another one. Without an answer
 * of the server what is known holds.
 */
export async function mayAcceptUnasked(): Promise<boolean> {
  if (!isAutoAcceptTableQrEnabled()) return false;
  await useAuthStore.getState().refreshUser({ maxAgeMs: KNOWN_FOR_MS });
  return isAutoAcceptTableQrEnabled();
}

/** On the screen at once, and back again when the server refuses. */
export const updateRestaurantTableQrSettings = (change: Partial<TableQrSettings>) =>
  saveSettingsAtOnce(change);
