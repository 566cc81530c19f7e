import { saveSettingsAtOnce } from '@/domain/restaurant/profile';
import { useAuthStore } from '@/server/session/authStore';
import { restaurantOf } from '@/server/session/authUser';
import { readText } from '@/utils/serverValues';

/** How guests order by the code on their table. The settings are the restaurant's and travel in the signed-in user. */
interface TableQrSettings {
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

/** Long enough for the guests of one moment. A manager who has switched it off means the next one, too. */
const KNOWN_FOR_MS = 2_000;

/**
 * To be asked before this device accepts a guest's order by itself or calls staff to it, for another device may have switched
 * that off or on. If it is off here, the server is always asked: staff would be called to what others have accepted. If the
 * server doesn't answer, the known setting counts.
 */
export async function mayAcceptUnasked(): Promise<boolean> {
  const maxAgeMs = isAutoAcceptTableQrEnabled() ? KNOWN_FOR_MS : 0;
  await useAuthStore.getState().refreshUser({ maxAgeMs });
  return isAutoAcceptTableQrEnabled();
}

/** Shows the change at once, and takes it back when the server refuses it. */
export const updateRestaurantTableQrSettings = (change: Partial<TableQrSettings>) =>
  saveSettingsAtOnce(change);
