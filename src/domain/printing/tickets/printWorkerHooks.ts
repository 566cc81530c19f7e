import { isQrOrderWakeup, parseQrKotPayload } from '@/domain/notifications/qrOrderWakeup';
import { usePrinterPrefsStore } from '@/domain/printers/printerPrefsStore';
import { useOnlineOrdersPrefsStore } from '@/domain/settings/onlineOrdersPrefsStore';
import { usePosSettingsStore } from '@/domain/settings/posSettingsStore';
import { spokenTextOfPush } from '@/domain/voice/pushAnnouncement';
import type { PrintWorkerHooks } from '@/platform/printer';
import { AuthSessionManager } from '@/server/session/AuthSessionManager';
import { useAuthStore } from '@/server/session/authStore';
import { startupSlots } from '@/server/session/startupSlots';
import { handleServerKotPrintRequest } from './entryPoints';
import type { QrKotPrintPayload } from './types';
import { whenLoaded } from './whenLoaded';

/** A push message may have started the script: nobody has looked at the session yet, and no screen ever will. */
export async function isReadyToPrint(): Promise<boolean> {
  await whenLoaded([usePosSettingsStore, useOnlineOrdersPrefsStore, usePrinterPrefsStore]);
  if (useAuthStore.getState().isCheckingAuth) await useAuthStore.getState().checkAuth();
  return AuthSessionManager.isAuthenticated();
}

/** What the background worker needs of the app: it prints through the same guards as everybody else. */
export const printWorkerHooks: PrintWorkerHooks = {
  isGuestOrder: isQrOrderWakeup,
  async print(data) {
    const request = parseQrKotPayload(data) as QrKotPrintPayload | null;
    if (!request || !(await isReadyToPrint())) return false;
    return (
      (await handleServerKotPrintRequest({ ...request, reason: 'fcm_background_qr_order' })) === 'printed'
    );
  },
  spokenText: spokenTextOfPush,
  action: (action) => startupSlots.handleQrNotificationAction(action),
};
