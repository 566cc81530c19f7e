import type { QrKotDispatchKey, TicketKind } from './types';

/*
 * "qr-kot:<order>:NEW"             the first ticket of a guest's order
 * "qr-kot:<order>:ADD:<version>"   an addition to it; CANCEL in place of ADD takes dishes back
 * "qr-kot-manual:…"                a reprint that staff asked for; each is a ticket of its own
 * "staff-kot:<order>:<station>:…"  what staff ordered, for the printer of one kitchen station
 */

export const ticketKindOf = (value: unknown): TicketKind => {
  const kind = String(value ?? '').toUpperCase();
  return kind === 'ADD' || kind === 'CANCEL' ? kind : 'NEW';
};

export function buildQrKotDispatchKey(
  orderId: string,
  kind: string = 'NEW',
  version?: number,
): QrKotDispatchKey {
  const id = orderId.trim();
  return kind === 'ADD' || kind === 'CANCEL' ? `qr-kot:${id}:${kind}:${version ?? 1}` : `qr-kot:${id}:NEW`;
}

/** A key that no other ticket has, so that each reprint comes out. */
export const manualDispatchKey = (orderId: string, kind: TicketKind): QrKotDispatchKey =>
  `qr-kot-manual:${orderId}:${kind}:${Date.now()}`;

export const isGuestTicket = (key: QrKotDispatchKey) => key.startsWith('qr-kot:');
export const isManualTicket = (key: QrKotDispatchKey) => key.startsWith('qr-kot-manual:');

/** The version in the key of an addition; 0 for any other key. */
export function addVersionFromDispatchKey(key: QrKotDispatchKey): number {
  const match = /^qr-kot:[^:]+:ADD:(\d+)$/.exec(key.trim());
  return match ? Number(match[1]) : 0;
}

/** The kitchen station that a ticket is for; null when it is for none. */
export function stationFromStaffKotDispatchKey(key: QrKotDispatchKey): string | null {
  const [kind, , station, ...rest] = key.trim().split(':');
  if (kind !== 'staff-kot') return null;
  return (rest.length > 0 && station?.toLowerCase()) || 'kitchen';
}
