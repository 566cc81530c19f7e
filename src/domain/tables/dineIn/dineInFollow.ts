import { isOlderCopy } from '@/domain/orders/cachedOrders';
import type { PosOrder } from '@/domain/orders/types';
import { getHttpStatus } from '@/server/http';
import { flushQueuedMutations } from '@/server/offline/offlineMutationQueue';
import { entityId, isServerId } from '@/utils/ids';
import { isRecord } from '@/utils/serverValues';
import { cachedOrder } from '../cachedTables';
import { fetchOrder } from '../runningOrder';
import type { TableRow } from '../types';
import { isAcceptanceWaiting } from './dineInAcceptances';
import { endOrder, forgetGuests, isRunningOrder, loadOrder, rowOf, writesOf } from './dineInRows';
import { whenTablesAreRead } from './dineInStorage';
import { useDineInStore } from './dineInStore';

/*
 * Other devices work at the same tables: what this one shows follows the server's orders, as far as nothing of its own
 * waits.
 */

/** Call it with every new tables list of the server. */
export async function followTablesList(rows: readonly TableRow[]): Promise<void> {
  if (!(await whenTablesAreRead())) return;
  const tableIds = Object.keys(useDineInStore.getState().tableOrders);
  await Promise.all(
    tableIds.map((tableId) =>
      follow(
        tableId,
        rows.find((row) => entityId(row) === tableId),
      ),
    ),
  );
}

/** The same for one table. */
export async function followTable(row: TableRow): Promise<void> {
  if (await whenTablesAreRead()) await follow(entityId(row), row);
}

async function follow(tableId: string, row: TableRow | undefined): Promise<void> {
  const shown = useDineInStore.getState().tableOrders[tableId];
  if (!shown) return;
  if (isServerId(shown.orderId)) await followOrder(tableId, shown.orderId, listedOrder(row, shown.orderId));
  else if (isRecord(row?.currentOrder)) show(tableId, row.currentOrder);
}

/** Changes nothing where something else was typed or sent. */
const show = (tableId: string, order: PosOrder) =>
  useDineInStore.setState((state) => loadOrder(state, tableId, order, { nowMs: Date.now() }));

/** Reads the table's order again, as after a guest's change request. False when it has ended and the table is closed. */
export async function refreshTableOrder(tableId: string): Promise<boolean> {
  const state = useDineInStore.getState();
  const { orderId } = rowOf(state, tableId);
  if (!isServerId(orderId)) return true;
  // On a slow line the server's answer may come after the bill, and the lists may know more than the table.
  const listed = cachedOrder(orderId);
  const shown = { updatedAt: state.newestCopies[orderId] };
  if (listed?.items?.length && isOlderCopy(shown, listed)) show(tableId, listed);
  await sendAcceptance(orderId);
  return followOrder(tableId, orderId);
}

/**
 * What staff have accepted without a network waits in the other queue. Until it is sent, the server's order lacks it; once the
 * order is paid, the server refuses it. False while the server hasn't answered to it.
 */
export async function sendAcceptance(orderId: string): Promise<boolean> {
  if (!(await isAcceptanceWaiting(orderId))) return true;
  await flushQueuedMutations().catch(() => undefined);
  return !(await isAcceptanceWaiting(orderId));
}

function listedOrder(row: TableRow | undefined, orderId: string): PosOrder | undefined {
  const orders = [row?.currentOrder, row?.pendingCustomerQrOrder].filter(isRecord) as PosOrder[];
  return orders.find((order) => entityId(order) === orderId && order.items);
}

/** False when the order has ended elsewhere, while its table still showed it. */
async function followOrder(tableId: string, orderId: string, listed?: PosOrder): Promise<boolean> {
  if (writesOf(useDineInStore.getState(), orderId).length > 0) return true;
  const order = listed ?? (await readOrderState(orderId));
  if (order === null || rowOf(useDineInStore.getState(), tableId).orderId !== orderId) return true;
  const isOver = order === 'gone' || !isRunningOrder(order);
  useDineInStore.setState((state) =>
    isOver
      ? forgetGuests(endOrder(state, tableId, orderId), orderId)
      : loadOrder(state, tableId, order, { nowMs: Date.now() }),
  );
  return !isOver;
}

/** Null when the server can't tell. Many tables may ask at the same time, and nobody waits for it. */
const readOrderState = (orderId: string): Promise<PosOrder | 'gone' | null> =>
  fetchOrder(orderId, { __goesAtOnce: false }).catch((error) =>
    getHttpStatus(error) === 404 ? 'gone' : null,
  );
