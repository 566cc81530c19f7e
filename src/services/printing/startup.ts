import { setWorkerHooks } from '@/platform/printer';
import { followWorkerSettings, syncNativeQrKotConfig } from '@/services/orders/nativeQrKotConfig';
import { fillStartupSlots } from '@/services/startupSlots';
import { playGuestQrIncomingAlert } from '@/services/voice/guestQrAlert';
import { announced, announceKotOrderVoice, announceQrOrderAddOn } from '@/services/voice/orderAnnouncements';
import { handleServerKotPrintRequest, LocalPrintStore } from './tickets';
import { printWorkerHooks } from './tickets/printWorkerHooks';

/** Connects printers, alerts and announcements with what happens at the start of the app. Call once. */
export function installPrinting(): void {
  fillStartupSlots({
    syncNativeQrKotConfig,
    playGuestQrIncomingAlert,
    announceKotOrderVoice,
    announceQrOrderAddOn,
    handleServerKotPrintRequest,
    isPrinted: LocalPrintStore.isPrinted,
  });
  setWorkerHooks(printWorkerHooks);
  followWorkerSettings();
  // The background worker can't wait for it when it wants to speak.
  void announced.load();
}
