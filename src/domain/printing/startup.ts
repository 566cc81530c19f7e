import { playGuestQrIncomingAlert } from '@/domain/voice/guestQrAlert';
import { announced, announceKotOrderVoice, announceQrOrderAddOn } from '@/domain/voice/orderAnnouncements';
import { setWorkerHooks } from '@/platform/printer';
import { fillStartupSlots } from '@/server/session/startupSlots';
import { followWorkerSettings, syncNativeQrKotConfig } from './nativeQrKotConfig';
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
  // Read now, for the background worker can't wait for it when it wants to speak.
  void announced.load();
}
