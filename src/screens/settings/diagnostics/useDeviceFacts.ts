/*
 * Polls the device's own state every ten seconds while the screen is mounted, and lets the caller
 * read it at once through `read`. Values that can be had synchronously are there from the first
 * render; the others start empty until the first read is done.
 */
import { useEffect, useState } from 'react';
import { getLastHeartbeat, isDeviceHeartbeatRunning, readFcmStatus } from '@/domain/devices/heartbeat';
import {
  isGuestQrAutoPrintKotEnabled,
  isPrintQueueManagerRunning,
  LocalPrintStore,
} from '@/domain/printing/tickets';
import { getNativeDeviceId } from '@/platform/deviceId';

const AGAIN_MS = 10_000;

const present = () => ({
  qrAutoPrint: isGuestQrAutoPrintKotEnabled(),
  pollingActive: isPrintQueueManagerRunning(),
  heartbeatActive: isDeviceHeartbeatRunning(),
  lastHeartbeat: getLastHeartbeat(),
});

/**
 * present() runs after the wait, so its values are as new as the slowest read. A device ID that
 * can't be read becomes empty text instead of failing the whole read.
 */
async function readFacts() {
  const [deviceId, lastPrintedAt, { registered }] = await Promise.all([
    getNativeDeviceId().catch(() => ''),
    LocalPrintStore.getLastPrintedAt(),
    readFcmStatus(),
  ]);
  return { ...present(), deviceId, lastPrintedAt, fcmLocal: registered };
}

type Facts = Awaited<ReturnType<typeof readFacts>>;

/** What the device knows about itself. There are no events for these values, so they are read again and again. */
export function useDeviceFacts() {
  const [facts, setFacts] = useState<Facts>(() => ({
    ...present(),
    deviceId: '',
    lastPrintedAt: null,
    fcmLocal: false,
  }));
  useEffect(() => {
    const look = () => void readFacts().then(setFacts);
    // The timer first fires after ten seconds, so the first look is made by hand.
    look();
    const timer = setInterval(look, AGAIN_MS);
    return () => clearInterval(timer);
  }, []);
  // Ends only after the new facts are set, so a refresh can wait for it.
  return { ...facts, read: async () => setFacts(await readFacts()) };
}
