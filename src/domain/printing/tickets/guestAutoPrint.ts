import { useOnlineOrdersPrefsStore } from '@/domain/settings/onlineOrdersPrefsStore';
import { usePosSettingsStore } from '@/domain/settings/posSettingsStore';
import { whenLoaded } from './whenLoaded';

/** Whether the first ticket of a guest's order prints by itself on this device. */
export function isGuestQrAutoPrintKotEnabled(): boolean {
  const { kotEnabled, autoPrintKot, guestTicketsOff } = usePosSettingsStore.getState();
  return kotEnabled && !guestTicketsOff && (autoPrintKot || readGuestQrAutoPrintKotPref());
}

export const readGuestQrAutoPrintKotPref = (): boolean => useOnlineOrdersPrefsStore.getState().autoPrintKot;

/** For the switches beside guests' orders. Off, the till's own tickets go on to print by themselves. */
export function setGuestQrAutoPrintKotEnabled(isOn: boolean): void {
  const settings = usePosSettingsStore.getState();
  if (!isOn) {
    settings.setGuestTicketsOff(true);
    return;
  }
  settings.setGuestQrAutoPrintKotTouched(true);
  // The preset says that nothing prints by itself.
  if (settings.activePreset === 'minimal') settings.clearActivePreset();
  settings.setAutoPrintKot(true);
}

/** For "Auto print KOT" in the settings, which rules the till's own tickets and those of guests' orders. */
export function setAutoPrintKotForAll(isOn: boolean): void {
  const { activePreset, setPrintKotOnOrderSave, setAutoPrintKot } = usePosSettingsStore.getState();
  if (!isOn) {
    setAutoPrintKot(false);
    return;
  }
  // The preset has switched off the tables' tickets, too.
  if (activePreset === 'minimal') setPrintKotOnOrderSave(true);
  setGuestQrAutoPrintKotEnabled(true);
}

/** Repairs a stored switch that is neither on nor off, once the settings are loaded. */
export function scheduleGuestQrKotPrefsReconcile(): void {
  void whenLoaded([usePosSettingsStore, useOnlineOrdersPrefsStore]).then(() => {
    const { autoPrintKot, setAutoPrintKot } = useOnlineOrdersPrefsStore.getState();
    if (typeof autoPrintKot !== 'boolean') setAutoPrintKot(false);
  });
}
