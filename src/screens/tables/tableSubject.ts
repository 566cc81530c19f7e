import { isOnlyTyped } from '@/domain/tables/dineIn/dineInOverlay';
import { isAcceptedByItself } from '@/domain/tables/guestQrAcceptance';
import { hasEnded } from '@/domain/tables/tableStatus';
import { isServerId } from '@/utils/ids';
import { waitsForStaff } from './guestOrders';
import { guestOrderIdOf, listedOrder, runningOrderIdOf, type TableInHand } from './tableInHand';

/** What staff opened a table for. */
export interface Subject {
  orderId: string;
  /** What they are asked to accept; null for an order that runs. */
  asks: 'order' | 'addition' | null;
}

export function subjectOf(table: TableInHand): Subject {
  const guestOrder = listedOrder(table, guestOrderIdOf(table));
  const asks = guestOrder && isAcceptedByItself(guestOrder) ? null : waitsForStaff(table);
  return { asks, orderId: asks ? guestOrderIdOf(table) : runningOrderIdOf(table) };
}

/** Another device was faster. Buttons that stay would be about other guests. */
export function hasGone(table: TableInHand, { orderId, asks }: Subject): boolean {
  // Guests may pay before anybody has accepted their order.
  if (asks) return guestOrderIdOf(table) !== orderId || waitsForStaff(table) !== asks;
  const order = listedOrder(table, orderId);
  if (order && hasEnded(order)) return true;
  // One that this device has sent gets another id when the server has it.
  return (isServerId(orderId) || isOnlyTyped(orderId)) && runningOrderIdOf(table) !== orderId;
}
