import { useEffect, useState, useSyncExternalStore } from 'react';
import { isNativeAvailable } from '@/domain/printers/bridge';
import { ensurePermission } from '@/domain/printers/permission';
import { usePrinterOnboardingStore } from '@/domain/printers/printerOnboardingStore';
import { usePrinterPrefsStore } from '@/domain/printers/printerPrefsStore';
import { schedule } from '@/platform/schedule';
import { showKitchenTab } from '@/screens/kitchen/kitchenTab';
import { navigateIfReady } from '@/screens/navigationRef';
import { useAuthStore } from '@/server/session/authStore';
import { isKitchenStaffUser } from '@/server/session/roles';
import { PrinterOnboardingSheet } from './PrinterOnboardingSheet';

/** Wait until the first screen has settled. */
const SHOW_AFTER_MS = 400;

type PersistedStore = typeof usePrinterOnboardingStore | typeof usePrinterPrefsStore;

/** Until the stores are read from the device, it looks as if the invitation had never been answered. */
const useIsLoaded = ({ persist }: PersistedStore): boolean =>
  useSyncExternalStore(persist.onFinishHydration, persist.hasHydrated);

/** Invites the user to set up a printer, once on each device. */
export function PrinterOnboardingHost() {
  const [visible, setVisible] = useState(false);
  const isLoaded = [useIsLoaded(usePrinterOnboardingStore), useIsLoaded(usePrinterPrefsStore)].every(Boolean);
  const { completed, markCompleted } = usePrinterOnboardingStore();
  const hasPrinter = usePrinterPrefsStore(({ billingPrinter }) => Boolean(billingPrinter?.id));

  useEffect(() => {
    if (!isLoaded || completed) return;
    if (!isNativeAvailable() || hasPrinter) {
      markCompleted({ skipped: !isNativeAvailable() });
      return;
    }
    let timer: ReturnType<typeof setTimeout> | undefined;
    const rest = schedule.afterInteractions(() => {
      timer = setTimeout(() => setVisible(true), SHOW_AFTER_MS);
    });
    return () => {
      rest.cancel();
      clearTimeout(timer);
    };
  }, [isLoaded, completed, hasPrinter, markCompleted]);

  const answer = (skipped: boolean) => {
    setVisible(false);
    markCompleted({ skipped });
  };
  const setUp = () => {
    answer(false);
    if (isKitchenStaffUser(useAuthStore.getState().user)) showKitchenTab('printer');
    else navigateIfReady('BillingPrintingSettings');
    // Android shows this question above the screen that was just opened.
    void ensurePermission();
  };
  return <PrinterOnboardingSheet visible={visible} onSetup={setUp} onSkip={() => answer(true)} />;
}
