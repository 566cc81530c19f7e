import { setGuestQrAutoPrintKotEnabled } from '@/domain/printing/tickets';
import { useOnlineOrdersPrefsStore } from '@/domain/settings/onlineOrdersPrefsStore';
import { usePosSettingsStore } from '@/domain/settings/posSettingsStore';

/** Whether guests' kitchen tickets print by themselves on this device. */
export function useGuestTicketSwitch() {
  const isOnForGuests = useOnlineOrdersPrefsStore((prefs) => prefs.autoPrintKot);
  const isOnForAll = usePosSettingsStore((settings) => settings.autoPrintKot);
  /** Without tickets at all the switch has no effect. */
  const hasTickets = usePosSettingsStore((settings) => settings.kotEnabled);
  return { isOn: isOnForGuests || isOnForAll, hasTickets, setOn: setGuestQrAutoPrintKotEnabled };
}
