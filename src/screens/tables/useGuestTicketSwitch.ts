import { usePrinterPrefsStore } from '@/domain/printers/printerPrefsStore';
import { setGuestQrAutoPrintKotEnabled } from '@/domain/printing/tickets';
import { hasTicketPrinter } from '@/domain/printing/tickets/deviceRules';
import { useOnlineOrdersPrefsStore } from '@/domain/settings/onlineOrdersPrefsStore';
import { usePosSettingsStore } from '@/domain/settings/posSettingsStore';

/** Whether this device prints the kitchen tickets of guests' orders by itself. */
export function useGuestTicketSwitch() {
  const isOnForGuests = useOnlineOrdersPrefsStore((prefs) => prefs.autoPrintKot);
  const isOnForAll = usePosSettingsStore((settings) => settings.autoPrintKot);
  /** False if kitchen tickets are switched off altogether: then this switch has no effect. */
  const hasTickets = usePosSettingsStore((settings) => settings.kotEnabled);
  /** If this device has no printer, another one prints the ticket after the order is accepted. */
  const hasPrinter = usePrinterPrefsStore(hasTicketPrinter);
  return { isOn: isOnForGuests || isOnForAll, hasTickets, hasPrinter, setOn: setGuestQrAutoPrintKotEnabled };
}
