import { normalizeSourceKey } from '@/domain/orders/rules/channels';
import { isPreOrder, pickGlobalQrFlag } from '@/domain/orders/rules/fields';
import { orderMatchesSearch, orderWithinHoursAgo, sortOrders } from '@/domain/orders/rules/search';
import { filterOrdersByPrimaryTab } from '@/domain/orders/rules/tabs';
import type { PosOrder } from '@/domain/orders/types';

export type OrderStatusFilter = 'active' | 'ready' | 'completed' | 'all';
export type OrderSourceFilter = 'dine-in' | 'counter' | 'pre-order' | 'qr' | 'all';

export interface OrdersFilter {
  status: OrderStatusFilter;
  source: OrderSourceFilter;
  search: string;
}

const isCounter = (order: PosOrder) => normalizeSourceKey(order) === 'counter' && !isPreOrder(order);

function isOfSource(order: PosOrder, source: OrderSourceFilter): boolean {
  if (source === 'all') return true;
  if (source === 'pre-order') return isPreOrder(order);
  // Guests who order by the code at the counter are served there.
  if (source === 'counter')
    return isCounter(order) || (pickGlobalQrFlag(order) === true && !isPreOrder(order));
  return normalizeSourceKey(order) === source;
}

/** Orders of the last hours, and those made ahead for a later time than these began. */
export function ordersOfLastHours(orders: readonly PosOrder[], hours: number): PosOrder[] {
  return orders.filter(
    (order) =>
      orderWithinHoursAgo(order, hours) ||
      (!!order.scheduledAt && orderWithinHoursAgo({ createdAt: order.scheduledAt }, hours)),
  );
}

/** What the filters leave, the newest first. */
export function filterOrders(
  orders: readonly PosOrder[],
  { status, source, search }: OrdersFilter,
): PosOrder[] {
  const ofSource = orders.filter((order) => isOfSource(order, source));
  return sortOrders(
    filterOrdersByPrimaryTab(ofSource, status).filter((order) => orderMatchesSearch(order, search)),
  );
}

/** What each status would show. */
export function countByStatus(
  orders: readonly PosOrder[],
  source: OrderSourceFilter,
): Record<OrderStatusFilter, number> {
  const ofSource = orders.filter((order) => isOfSource(order, source));
  const countOf = (status: OrderStatusFilter) => filterOrdersByPrimaryTab(ofSource, status).length;
  return {
    active: countOf('active'),
    ready: countOf('ready'),
    completed: countOf('completed'),
    all: ofSource.length,
  };
}

/** A guest's order counts as one by code only, though it shows under "Counter" too. */
export function countBySource(
  orders: readonly PosOrder[],
): Record<Exclude<OrderSourceFilter, 'all'>, number> {
  const countOf = (isCounted: (order: PosOrder) => boolean) => orders.filter(isCounted).length;
  return {
    'dine-in': countOf((order) => normalizeSourceKey(order) === 'dine-in'),
    counter: countOf(isCounter),
    'pre-order': countOf(isPreOrder),
    qr: countOf((order) => normalizeSourceKey(order) === 'qr'),
  };
}
