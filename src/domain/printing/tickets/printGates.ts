import type { QrKotDispatchKey } from './types';

/*
 * What keeps the paths of one running app from printing the same ticket side by side. It ends with the app.
 */

const inFlight = new Set<QrKotDispatchKey>();

/** False while another print of the ticket runs on this device. A ticket without a key is never held back. */
export function tryAcquireQrKotPrintSlot(dispatchKey: QrKotDispatchKey): boolean {
  const key = dispatchKey.trim();
  if (inFlight.has(key)) return false;
  if (key) inFlight.add(key);
  return true;
}

export const releaseQrKotPrintSlot = (key: QrKotDispatchKey): void => void inFlight.delete(key.trim());
export const isQrKotPrintInFlight = (key: QrKotDispatchKey): boolean => inFlight.has(key.trim());

/** How long the poll leaves a ticket to the path that has just won its claim. */
export const FCM_POLL_GRACE_MS = 6_000;
export const FCM_POLL_GRACE_ADD_MS = 2_000;
const MOST_CLAIMS = 200;

const claimedAt = new Map<QrKotDispatchKey, number>();

export function noteQrKotFcmWakeup(dispatchKey: QrKotDispatchKey): void {
  const key = dispatchKey.trim();
  if (!key) return;
  // Removed first, so that the map stays ordered by time.
  claimedAt.delete(key);
  claimedAt.set(key, Date.now());
  if (claimedAt.size > MOST_CLAIMS) claimedAt.delete(claimedAt.keys().next().value ?? '');
}

export const clearFcmWakeupGrace = (key: QrKotDispatchKey): void => void claimedAt.delete(key.trim());

/** Whether the poll must leave a job alone for now. */
export function shouldPollDeferPhysicalPrint(
  key: QrKotDispatchKey,
  createdAt: string,
  kind: string,
): boolean {
  const graceMs = kind.toUpperCase() === 'ADD' ? FCM_POLL_GRACE_ADD_MS : FCM_POLL_GRACE_MS;
  const claimed = claimedAt.get(key.trim());
  if (claimed === undefined || Date.now() - claimed > graceMs) return false;
  const created = Date.parse(createdAt);
  return Number.isNaN(created) || Date.now() - created < graceMs;
}
