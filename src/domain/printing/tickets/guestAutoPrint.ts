import { useOnlineOrdersPrefsStore } from '@/domain/settings/onlineOrdersPrefsStore';
import { usePosSettingsStore } from '@/domain/settings/posSettingsStore';
import { whenLoaded } from './whenLoaded';

/** Whether the first ticket of a guest's order prints by itself on this device. */
export function isGuestQrAutoPrintKotEnabled(): boolean {
  const { kotEnabled, autoPrintKot } = usePosSettingsStore.getState();
  return kotEnabled && (autoPrintKot || readGuestQrAutoPrintKotPref());
}

/** The switch as the table screens show it. */
export const readGuestQrAutoPrintKotPref = (): boolean => useOnlineOrdersPrefsStore.getState().autoPrintKot;

export function setGuestQrAutoPrintKotEnabled(isOn: boolean): void {
  const settings = usePosSettingsStore.getState();
  if (isOn) {
    settings.setGuestQrAutoPrintKotTouched(true);
    // The preset says that nothing prints by itself.
    if (settings.activePreset === 'minimal') settings.clearActivePreset();
  }
  settings.setAutoPrintKot(isOn);
}

/** Repairs a stored switch that is neither on nor off, once the settings are loaded. */
export function scheduleGuestQrKotPrefsReconcile(): void {
  void whenLoaded([usePosSettingsStore, useOnlineOrdersPrefsStore]).then(() => {
    const { autoPrintKot, setAutoPrintKot } = useOnlineOrdersPrefsStore.getState();
    if (typeof autoPrintKot !== 'boolean') setAutoPrintKot(false);
  });
}
