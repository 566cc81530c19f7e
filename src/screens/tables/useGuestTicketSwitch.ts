import { usePrinterPrefsStore } from '@/domain/printers/printerPrefsStore';
import { setGuestQrAutoPrintKotEnabled } from '@/domain/printing/tickets';
import { hasTicketPrinter } from '@/domain/printing/tickets/deviceRules';
import { useOnlineOrdersPrefsStore } from '@/domain/settings/onlineOrdersPrefsStore';
import { usePosSettingsStore } from '@/domain/settings/posSettingsStore';

/** Whether guests' kitchen tickets print by themselves on this device. */
export function useGuestTicketSwitch() {
  const isOnForGuests = useOnlineOrdersPrefsStore((prefs) => prefs.autoPrintKot);
  const isOnForAll = usePosSettingsStore((settings) => settings.autoPrintKot);
  /** Without tickets at all the switch has no effect. */
  const hasTickets = usePosSettingsStore((settings) => settings.kotEnabled);
  /** Without a printer here, another device prints the ticket once the order is accepted. */
  const hasPrinter = usePrinterPrefsStore(hasTicketPrinter);
  return { isOn: isOnForGuests || isOnForAll, hasTickets, hasPrinter, setOn: setGuestQrAutoPrintKotEnabled };
}
