import { orderMessengerChatAllowed } from '@/domain/orders/orderMessenger';
import { normalizeSourceKey } from '@/domain/orders/rules/channels';
import { isPreOrder, pickGlobalQrFlag } from '@/domain/orders/rules/fields';
import { orderMatchesSearch, sortOrders } from '@/domain/orders/rules/search';
import { filterOrdersByPrimaryTab, isOrderInActivePrimaryTab } from '@/domain/orders/rules/tabs';
import type { PosOrder } from '@/domain/orders/types';
import { entityId } from '@/utils/ids';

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
  // Includes guests who order by the QR code at the counter: they are served there.
  if (source === 'counter')
    return isCounter(order) || (pickGlobalQrFlag(order) === true && !isPreOrder(order));
  return normalizeSourceKey(order) === source;
}

/** The number of a guest's unread messages, by the order's id. */
type Unread = Readonly<Record<string, number>>;

/** "Active" includes ended orders with an unread message: a guest who asks where his delivery is must get an answer. */
function ofStatus(orders: readonly PosOrder[], status: OrderStatusFilter, unread: Unread): PosOrder[] {
  const isAsked = (order: PosOrder) => !!unread[entityId(order)] && orderMessengerChatAllowed(order);
  return status === 'active'
    ? orders.filter((order) => isOrderInActivePrimaryTab(order) || isAsked(order))
    : filterOrdersByPrimaryTab([...orders], status);
}

/** The orders that pass all filters, the newest first. */
export function filterOrders(
  orders: readonly PosOrder[],
  { status, source, search }: OrdersFilter,
  unread: Unread = {},
): PosOrder[] {
  const ofSource = orders.filter((order) => isOfSource(order, source));
  return sortOrders(ofStatus(ofSource, status, unread).filter((order) => orderMatchesSearch(order, search)));
}

export function countByStatus(
  orders: readonly PosOrder[],
  source: OrderSourceFilter,
  unread: Unread = {},
): Record<OrderStatusFilter, number> {
  const ofSource = orders.filter((order) => isOfSource(order, source));
  const countOf = (status: OrderStatusFilter) => ofStatus(ofSource, status, unread).length;
  return {
    active: countOf('active'),
    ready: countOf('ready'),
    completed: countOf('completed'),
    all: ofSource.length,
  };
}

/** A guest's order by QR code counts under "QR" only, though the filter "Counter" may show it too. */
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
