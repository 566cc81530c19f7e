import { usePrinterPrefsStore } from '@/domain/printers/printerPrefsStore';
import { setGuestQrAutoPrintKotEnabled } from '@/domain/printing/tickets';
import { hasTicketPrinter } from '@/domain/printing/tickets/deviceRules';
import { useOnlineOrdersPrefsStore } from '@/domain/settings/onlineOrdersPrefsStore';
import { usePosSettingsStore } from '@/domain/settings/posSettingsStore';

/** Whether this device prints the kitchen tickets of guests' orders by itself. */
export function useGuestTicketSwitch() {
  const isOnForGuests = useOnlineOrdersPrefsStore((prefs) => prefs.autoPrintKot);
  const isOnForAll = usePosSettingsStore((settings) => settings.autoPrintKot);
  const isOff = usePosSettingsStore((settings) => settings.guestTicketsOff);
  /** False if kitchen tickets are switched off altogether: then this switch has no effect. */
  const hasTickets = usePosSettingsStore((settings) => settings.kotEnabled);
  /** If this device has no printer, another one prints the ticket after the order is accepted. */
  const hasPrinter = usePrinterPrefsStore(hasTicketPrinter);
  const isOn = !isOff && (isOnForGuests || isOnForAll);
  return { isOn, hasTickets, hasPrinter, setOn: setGuestQrAutoPrintKotEnabled };
}
