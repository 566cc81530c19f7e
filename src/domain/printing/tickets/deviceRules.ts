import { isNativeAvailable } from '@/domain/printers/bridge';
import { resolveKitchenAddress } from '@/domain/printers/choice';
import { addressOfPrinter, usePrinterPrefsStore } from '@/domain/printers/printerPrefsStore';
import { usePosSettingsStore } from '@/domain/settings/posSettingsStore';
import { useAuthStore } from '@/server/session/authStore';
import { getAuthCancelEpoch } from '@/server/session/cancelTokens';
import { isKitchenStaffUser as isCook } from '@/server/session/roles';
import { isGuestTicket, stationFromStaffKotDispatchKey } from './dispatchKeys';
import { isGuestQrAutoPrintKotEnabled } from './guestAutoPrint';
import type { QrKotDispatchKey, TicketKind } from './types';

/** A cook's device prints for its own station and leaves guests' tickets to the counter. */
export const isKitchenStaffUser = (): boolean => isCook(useAuthStore.getState().user);

export const currentKitchenStation = (): string =>
  useAuthStore.getState().user?.kitchenStation?.trim().toLowerCase() || 'kitchen';

/** The switch "Enable KOT" is the till's: a cook doesn't have it. */
export const isKotPrintingOn = (): boolean =>
  isKitchenStaffUser() || usePosSettingsStore.getState().kotEnabled;

/**
 * Whether the settings let this device print the ticket. What staff ask for (`force`) needs only KOT printing. Tickets of
 * an earlier sign-in stay where they are: by now the device may serve another restaurant.
 */
export function isForThisDevice(ticket: {
  dispatchKey: QrKotDispatchKey;
  kotType: TicketKind;
  force?: boolean;
  session: number;
}): boolean {
  const { dispatchKey, kotType, force, session } = ticket;
  if (!isKotPrintingOn() || session !== getAuthCancelEpoch()) return false;
  if (force) return true;
  const station = stationFromStaffKotDispatchKey(dispatchKey);
  if (station) {
    const { kitchenAutoPrint } = usePrinterPrefsStore.getState();
    return isKitchenStaffUser() && station === currentKitchenStation() && kitchenAutoPrint;
  }
  if (isKitchenStaffUser() && isGuestTicket(dispatchKey)) return false;
  return kotType !== 'NEW' || isGuestQrAutoPrintKotEnabled();
}

/** One of its own, not only the printer for bills. */
export const hasKitchenPrinter = (): boolean =>
  addressOfPrinter(usePrinterPrefsStore.getState().kitchenPrinter) !== '';

export const hasTicketPrinter = (): boolean => isNativeAvailable() && resolveKitchenAddress() !== null;
