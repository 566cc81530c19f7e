import { readFcmDiagnostics } from '@/domain/notifications/pushRegistration';
import { printerAnswerOf } from '@/domain/printers/answers';
import { isNativeAvailable } from '@/domain/printers/bridge';
import { resolveKitchenAddress } from '@/domain/printers/choice';
import { askPrinter } from '@/domain/printers/connection';
import { isGuestQrAutoPrintKotEnabled } from '@/domain/printing/tickets';
import { appState } from '@/platform/appState';
import { getNativeDeviceId } from '@/platform/deviceId';
import { apiClient } from '@/server/http/client';
import { withTimeout } from '@/utils/withTimeout';

/* Once a minute each device tells the restaurant that it is alive and whether it can print kitchen tickets. */

type HeartbeatReason = 'start' | 'interval' | 'app_active' | 'diagnostics_refresh';

export interface DeviceHeartbeatPayload {
  deviceId: string;
  platform: 'android';
  fcmRegistered: boolean;
  fcmTokenPrefix: string | null;
  printerConnected: boolean;
  kotAutoPrintEnabled: boolean;
  reason: HeartbeatReason;
}

const INTERVAL_MS = 60_000;
/** A beat waits no longer for a printer that doesn't answer. */
const PRINTER_MS = 10_000;

let stop: (() => void) | null = null;
/** `at`: the last beat that the server took. `ok`: whether the latest one arrived. */
let last: { at: number | null; ok: boolean } = { at: null, ok: false };

export const isDeviceHeartbeatRunning = (): boolean => stop !== null;
export const getLastHeartbeat = () => last;

export async function readFcmStatus(): Promise<{ registered: boolean; prefix: string | null }> {
  const record = await readFcmDiagnostics();
  return { registered: record?.registrationStatus === 'success', prefix: record?.tokenPrefix || null };
}

/** How the kitchen's printer answered last. One that hasn't answered is asked: it may be switched on by now. */
async function isKitchenPrinterReached(): Promise<boolean> {
  const address = resolveKitchenAddress();
  if (!address || !isNativeAvailable()) return false;
  if (printerAnswerOf(address)?.isReached) return true;
  return withTimeout(askPrinter(address), PRINTER_MS, () => new Error('No answer')).catch(() => false);
}

const isKotAutoPrintEnabled = () =>
  isGuestQrAutoPrintKotEnabled() && isNativeAvailable() && Boolean(resolveKitchenAddress());

/** Never fails; a beat without a connection is no use later and is not kept. */
export async function sendDeviceHeartbeat(reason: HeartbeatReason = 'interval'): Promise<void> {
  try {
    const { registered, prefix } = await readFcmStatus();
    const beat: DeviceHeartbeatPayload = {
      deviceId: await getNativeDeviceId(),
      platform: 'android',
      fcmRegistered: registered,
      fcmTokenPrefix: prefix,
      printerConnected: await isKitchenPrinterReached(),
      kotAutoPrintEnabled: isKotAutoPrintEnabled(),
      reason,
    };
    await apiClient.post('/devices/heartbeat', beat, { __skipOfflineQueue: true });
    last = { at: Date.now(), ok: true };
  } catch {
    last = { ...last, ok: false };
  }
}

export function startDeviceHeartbeat(): void {
  if (stop) return;
  void sendDeviceHeartbeat('start');
  const timer = setInterval(() => void sendDeviceHeartbeat('interval'), INTERVAL_MS);
  const unsubscribe = appState.subscribe((state) => {
    if (state === 'active') void sendDeviceHeartbeat('app_active');
  });
  stop = () => {
    clearInterval(timer);
    unsubscribe();
  };
}

export function stopDeviceHeartbeat(): void {
  stop?.();
  stop = null;
}
