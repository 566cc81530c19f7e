import { isOnlyTyped } from '@/domain/tables/dineIn/dineInOverlay';
import { isAcceptedByItself } from '@/domain/tables/guestQrAcceptance';
import { hasEnded } from '@/domain/tables/tableStatus';
import { isServerId } from '@/utils/ids';
import { type Question, waitsForStaff } from './guestOrders';
import { guestOrderIdOf, listedOrder, runningOrderIdOf, type TableInHand } from './tableInHand';

/** The order for which staff have opened a table. */
export interface Subject {
  orderId: string;
  /** Null for a running order. */
  asks: Question;
}

export function subjectOf(table: TableInHand): Subject {
  const guestOrder = listedOrder(table, guestOrderIdOf(table));
  const asks = guestOrder && isAcceptedByItself(guestOrder) ? null : waitsForStaff(table);
  return { asks, orderId: asks ? guestOrderIdOf(table) : runningOrderIdOf(table) };
}

/** True if another device has ended or answered the order: the sheet's buttons would act on the next guests' order. */
export function hasGone(table: TableInHand, { orderId, asks }: Subject): boolean {
  // Don't ask whether it is paid: guests may pay before staff have accepted their order.
  if (asks) return guestOrderIdOf(table) !== orderId || waitsForStaff(table) !== asks;
  const order = listedOrder(table, orderId);
  if (order && hasEnded(order)) return true;
  // An order that was sent from this device gets a new id from the server. It is still the same one.
  return (isServerId(orderId) || isOnlyTyped(orderId)) && runningOrderIdOf(table) !== orderId;
}
