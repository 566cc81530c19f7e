import { isCustomerQrPendingAccept } from '@/domain/orders/rules/acceptance';
import { isLocalPlaceholderOrderId, mergedDineInTotal } from '@/domain/orders/rules/cartLines';
import type { PosOrder } from '@/domain/orders/types';
import { isServerId } from '@/utils/ids';
import { isRecord } from '@/utils/serverValues';
import { freed, hasEnded, openCountOf, orderIdOf, recordOf, resolveTableRowId } from '../tableStatus';
import type { TableRow } from '../types';
import { showsOrder } from './dineInRows';
import type { DineInState, TableOrderRow } from './dineInTypes';

/* The tables list as staff at this device see it: the server's rows, with what this device has typed and sent. */

type TableOrders = DineInState['tableOrders'];

const hasLines = ({ items, sentItems }: TableOrderRow) => items.length + sentItems.length > 0;

const TYPED = 'local:session:';

/** The id under which the tables list shows lines that were only typed on this device, where the table has no order yet. */
export const isOnlyTyped = (orderId: string): boolean => orderId.startsWith(TYPED);

/** This device has lines or an order of the table. */
export function hasLocalDineInSession(tableOrders: TableOrders, tableId: string): boolean {
  const row = tableOrders[tableId];
  return !!row && (hasLines(row) || !!row.orderId?.trim());
}

export const mergeDineInRunningOrdersIntoTables = (
  rows: readonly TableRow[],
  tableOrders: TableOrders,
): TableRow[] =>
  rows.map((row) => {
    const id = resolveTableRowId(row);
    return hasLocalDineInSession(tableOrders, id) && !waitsForStaff(row)
      ? withSession(row, id, tableOrders[id]!)
      : row;
  });

const waitsForStaff = ({ currentOrder, pendingCustomerQrOrder }: TableRow) =>
  orderIdOf(pendingCustomerQrOrder) !== '' || isCustomerQrPendingAccept(currentOrder);

function withSession(row: TableRow, tableId: string, session: TableOrderRow): TableRow {
  const listed = recordOf(row.currentOrder);
  const isFree = openCountOf(row) === 0 && !(listed && !hasEnded(listed));
  if (!hasLines(session)) return isFree ? { ...row, ...freed } : row;
  const currentOrder = shownOrder(row.currentOrder, tableId, session);
  return { ...row, activeOrderCount: Math.max(1, openCountOf(row)), currentOrder };
}

function shownOrder(
  listed: TableRow['currentOrder'],
  tableId: string,
  session: TableOrderRow,
): TableRow['currentOrder'] {
  const totalAmount = mergedDineInTotal(session.sentItems, session.items);
  const running: PosOrder = {
    totalAmount,
    paymentStatus: 'pending',
    status: 'pending',
    orderType: 'dine-in',
  };
  const id = orderIdOf(listed);
  if (isRecord(listed) && id && !hasEnded(listed)) {
    return { ...listed, totalAmount: totalWith(listed, session, totalAmount) };
  }
  if (isServerId(listed) && (isLocalPlaceholderOrderId(session.orderId) || session.orderId === id)) {
    return { ...running, _id: id };
  }
  if (typeof listed === 'string' && id) return listed;
  return {
    ...running,
    _id: session.orderId || TYPED + tableId,
    sendToKitchen: true,
    customerTableQrOrder: false,
  };
}

/** Lines typed at a table whose order another device has begun come on top of that order. */
function totalWith(listed: PosOrder, session: TableOrderRow, localTotal: number): number {
  const total = Number(listed.totalAmount) || 0;
  if (!session.orderId) return total + localTotal;
  const isSame = showsOrder(session, listed) || isLocalPlaceholderOrderId(session.orderId);
  if (!isSame && total > 0) return total;
  // The server may round.
  return Math.abs(localTotal - total) > 0.5 ? localTotal : total;
}
