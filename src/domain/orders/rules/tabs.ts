import type { OrderSourceKey, OrdersTabBundle, PosOrder } from '@/domain/orders/types';
import { entityId } from '@/utils/ids';
import { isCustomerQrPendingAccept } from './acceptance';
import { isTableServiceOrder, isWalkUpOrder, normalizeSourceKey } from './channels';
import { statusOrPending } from './fields';
import { isOrderPaidOnServer } from './payment';

// ------------------------------------------------------------------------------------------ how far an order has come

/** Staff have to answer its guest, or to take money for it. */
export const isWaitingOrder = (order: PosOrder): boolean =>
  statusOrPending(order) !== 'cancelled' && (!isOrderPaidOnServer(order) || isCustomerQrPendingAccept(order));

export function isOrderInCompletedPrimaryTab(order: PosOrder): boolean {
  const status = statusOrPending(order);
  if (status === 'cancelled') return true;
  if (isWaitingOrder(order)) return false;
  return isWalkUpOrder(order) || ['served', 'ready', 'completed'].includes(status);
}

/** What hasn't been paid stays active also when its food is served. */
export const isOrderInActivePrimaryTab = (order: PosOrder): boolean =>
  !isOrderInCompletedPrimaryTab(order) && (isWaitingOrder(order) || !isReady(order));

export function isOrderInReadyPrimaryTab(order: PosOrder): boolean {
  return !isOrderInCompletedPrimaryTab(order) && !isUnpaidTable(order) && isReady(order);
}

const isReady = (order: PosOrder) => ['ready', 'served'].includes(statusOrPending(order));
const isUnpaidTable = (order: PosOrder) => isTableServiceOrder(order) && !isOrderPaidOnServer(order);

const PRIMARY_TABS = new Map([
  ['active', isOrderInActivePrimaryTab],
  ['ready', isOrderInReadyPrimaryTab],
  ['completed', isOrderInCompletedPrimaryTab],
]);

/** The orders of the tab "active", "ready" or "completed"; all for any other key. */
export function filterOrdersByPrimaryTab(orders: PosOrder[], tab: string): PosOrder[] {
  const isInTab = PRIMARY_TABS.get(tab);
  return isInTab ? orders.filter(isInTab) : orders;
}

/** Orders that the kitchen and the till still have to do with. */
export function countOpenKitchenOrders(orders: unknown): number {
  if (!Array.isArray(orders)) return 0;
  return orders.filter(
    (order) => !isOrderPaidOnServer(order) && !['cancelled', 'completed'].includes(statusOrPending(order)),
  ).length;
}

// ---------------------------------------------------------------------------------------------- where it was taken

const isFrom = (source: OrderSourceKey) => (order: PosOrder) => normalizeSourceKey(order) === source;

/** Ended orders too: the screen has a filter for them. */
export const SOURCE_TABS: readonly (readonly [OrderSourceKey, (order: PosOrder) => boolean])[] = [
  ['dine-in', isFrom('dine-in')],
  ['counter', isFrom('counter')],
  ['qr', isFrom('qr')],
];

/** The orders tab's data out of a plain list, for servers that don't sort the orders themselves. */
export function buildOrdersTabBundleFromList(orders: PosOrder[], hoursAgo: number): OrdersTabBundle {
  const category = (isInTab: (order: PosOrder) => boolean) => {
    const data = orders.filter(isInTab);
    return { data, count: data.length };
  };
  const dineIn = category(isFrom('dine-in'));
  const counter = category(isFrom('counter'));
  const qr = category(isFrom('qr'));
  const total = dineIn.count + counter.count + qr.count;
  return {
    hoursAgo,
    counts: { 'dine-in': dineIn.count, counter: counter.count, qr: qr.count, total },
    categories: { 'dine-in': dineIn, counter, qr },
  };
}

/** All orders of the three tabs, each once. */
export function mergeTabBundleOrders({ categories }: OrdersTabBundle): PosOrder[] {
  const seen = new Set<string>();
  return SOURCE_TABS.flatMap(([key]) => categories[key].data).filter((order) => {
    const id = entityId(order);
    if (!id) return true;
    return !seen.has(id) && seen.add(id);
  });
}
