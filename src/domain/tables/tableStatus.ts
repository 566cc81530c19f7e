import { isCustomerQrPendingAccept } from '@/domain/orders/rules/acceptance';
import { cartLinesFromOrderPayload, mergedDineInTotal } from '@/domain/orders/rules/cartLines';
import { createdAtMs, statusOf } from '@/domain/orders/rules/fields';
import type { PosOrder } from '@/domain/orders/types';
import { entityId, isServerId } from '@/utils/ids';
import { isRecord } from '@/utils/serverValues';
import { ordersAtTable } from './tableOrders';
import type { TableRow } from './types';

/* What a row of the tables list says about its table. */

export type TableDisplayStatus = 'available' | 'occupied' | 'qr_pending' | 'reserved' | 'cleaning';

type OrderRef = TableRow['currentOrder'];
type Orders = readonly PosOrder[];

export const resolveTableRowId = (row: TableRow | null | undefined): string => entityId(row).trim();

/** The order that a row carries; null when it carries none, or only its id. */
export const recordOf = (ref: OrderRef): PosOrder | null => (isRecord(ref) ? ref : null);
export const orderIdOf = (ref: OrderRef): string =>
  typeof ref === 'string' ? ref.trim() : entityId(ref).trim();
export const openCountOf = (row: TableRow): number => Number(row.activeOrderCount) || 0;

/** What a row has when nobody sits at its table. */
export const freed = { currentOrder: null, pendingCustomerQrOrder: null, activeOrderCount: 0 };

const runs = (ref: OrderRef): ref is PosOrder => {
  const order = recordOf(ref);
  return orderIdOf(order) !== '' && !hasEnded(order!);
};

export const hasEnded = (order: PosOrder): boolean =>
  String(order.paymentStatus).toLowerCase() === 'paid' ||
  ['completed', 'cancelled'].includes(statusOf(order));

/** An id alone doesn't tell whether its order still runs. */
export const isOccupied = (row: TableRow): boolean => runs(row.currentOrder) || openCountOf(row) > 0;

/** An order that runs, or one of a guest that waits for staff. */
export const tableHasOpenRunningOrder = (row: TableRow): boolean =>
  runs(row.currentOrder) || isCustomerQrPendingAccept(row.pendingCustomerQrOrder);

/**
 * Whether the table has a tile. One that was taken out of use keeps it until its order has ended: nowhere else can staff
 * take the payment.
 */
export const hasTile = (row: TableRow): boolean =>
  row.isActive !== false || isOccupied(row) || tableHasOpenRunningOrder(row);

/** `orders` are those that other lists know, also ones that the row doesn't name. */
export function deriveDisplayStatus(row: TableRow, orders: Orders = []): TableDisplayStatus {
  const { currentOrder, pendingCustomerQrOrder } = row;
  const isPendingId = isServerId(orderIdOf(pendingCustomerQrOrder)) && !isRecord(pendingCustomerQrOrder);
  const currentId = orderIdOf(recordOf(currentOrder));
  if (isPendingId && openCountOf(row) > 0 && ['', orderIdOf(pendingCustomerQrOrder)].includes(currentId)) {
    return 'qr_pending';
  }
  if (isCustomerQrPendingAccept(pendingCustomerQrOrder)) return 'qr_pending';
  if (!isOccupied(row)) {
    const status = String(row.status).toLowerCase();
    return status === 'reserved' || status === 'cleaning' ? status : 'available';
  }
  const waits =
    isCustomerQrPendingAccept(currentOrder) || latestPendingGuestQrForTable(resolveTableRowId(row), orders);
  return waits ? 'qr_pending' : 'occupied';
}

/** In whole rupees. */
export function orderTotalFromCurrentOrder(ref: OrderRef): number {
  const order = recordOf(ref);
  const total = Number(order?.totalAmount);
  return Math.round(total > 0 ? total : mergedDineInTotal(cartLinesFromOrderPayload(order), []));
}

/** The order whose total, time and guest a tile shows. */
export function tableOrderForRunningMeta(row: TableRow, status: TableDisplayStatus): OrderRef {
  const { currentOrder, pendingCustomerQrOrder } = row;
  if (status === 'qr_pending' && pendingCustomerQrOrder) {
    if (typeof pendingCustomerQrOrder === 'string') return null;
    if (isCustomerQrPendingAccept(pendingCustomerQrOrder)) return pendingCustomerQrOrder;
  }
  return currentOrder;
}

// ----------------------------------------------------------------------------------- guests' orders that wait for staff

/** The newest one. */
export function latestPendingGuestQrForTable(tableId: string, orders: Orders): PosOrder | null {
  return ordersAtTable(tableId, orders)
    .filter(isCustomerQrPendingAccept)
    .reduce<PosOrder | null>(
      (latest, order) => (latest && createdAtMs(order) < createdAtMs(latest) ? latest : order),
      null,
    );
}

/** The id of the waiting order that the row itself names; '' for none. */
export function guestPendingQrOrderId(row: TableRow | null | undefined): string {
  if (!row) return '';
  const { currentOrder, pendingCustomerQrOrder } = row;
  const pendingId = orderIdOf(pendingCustomerQrOrder);
  if (isRecord(pendingCustomerQrOrder) ? pendingId : isServerId(pendingId)) {
    const waits =
      !isRecord(pendingCustomerQrOrder) ||
      isCustomerQrPendingAccept(pendingCustomerQrOrder) ||
      deriveDisplayStatus(row) === 'qr_pending';
    if (waits) return pendingId;
  }
  return isCustomerQrPendingAccept(currentOrder) ? orderIdOf(currentOrder) : '';
}

/** Which guest's order accepting, rejecting or printing is about; '' for none. */
export function resolveGuestQrActionOrderId(
  row: TableRow | null | undefined,
  chosenOrderId: string | null | undefined,
  orders: Orders,
): string {
  if (!row) return '';
  return (
    chosenOrderId?.trim() ||
    guestPendingQrOrderId(row) ||
    orderIdOf(latestPendingGuestQrForTable(resolveTableRowId(row), orders))
  );
}
