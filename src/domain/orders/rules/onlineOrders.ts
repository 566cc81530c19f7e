import type { PosOrder } from '@/domain/orders/types';
import { isCustomerQrPendingAccept } from './acceptance';
import { inferGlobalQrOrder, isOnlineCustomerChannelOrder } from './channels';
import { orderTypeOf, pickCustomerTableQrFlag, pickOnlineOrderFlag, statusOf } from './fields';
import { isListedFor } from './listedHours';
import { orderMatchesSearch, sortOrders } from './search';

/** How far a guest's own order has come. */
export type OnlineOrderStage = 'pending' | 'new' | 'cooking' | 'packed' | 'cancelled';

export function getOnlineOrderStage(order: PosOrder): OnlineOrderStage {
  const status = order.status == null ? 'pending' : statusOf(order);
  const stage = String(order.fulfillmentStage).toLowerCase();
  if (status === 'cancelled') return 'cancelled';
  if (['completed', 'ready', 'served'].includes(status)) return 'packed';
  if (['packed', 'delivered', 'picked_up'].includes(stage)) return 'packed';
  if (stage === 'cooking') return 'cooking';
  if (status === 'preparing') return 'new';
  return status === 'pending' || isCustomerQrPendingAccept(order) ? 'pending' : 'new';
}

/** What an order without a table is called, by its type. */
export const ONLINE_TYPE_LABELS: Record<string, string> = {
  takeaway: 'Takeaway',
  delivery: 'Delivery',
  'pre-order': 'Pre-order',
  'room-service': 'Room service',
  'drive-through': 'Drive-through',
};

const isOfType = (type: string) => (order: PosOrder) => orderTypeOf(order) === type;

const CHANNELS = new Map<string, (order: PosOrder) => boolean>([
  ['delivery', isOfType('delivery')],
  ['takeaway', isOfType('takeaway')],
  ['pre-order', isOfType('pre-order')],
  ['room-service', isOfType('room-service')],
  ['drive-through', isOfType('drive-through')],
  ['qr-table', (order) => pickCustomerTableQrFlag(order) === true],
  ['qr-global', inferGlobalQrOrder],
  ['counter', (order) => orderTypeOf(order) === 'counter' && inferGlobalQrOrder(order)],
  [
    'dine-in',
    (order) =>
      orderTypeOf(order) === 'dine-in' &&
      (pickOnlineOrderFlag(order) === true || pickCustomerTableQrFlag(order) === true),
  ],
]);

/** "all" and unknown channels match every order. */
export function matchesOnlineOrderChannel(order: PosOrder, channel: string | null | undefined): boolean {
  return CHANNELS.get(String(channel).toLowerCase())?.(order) ?? true;
}

const BUCKETS = new Map<string, readonly OnlineOrderStage[]>([
  ['pending', ['pending']],
  ['new', ['new', 'pending']],
  ['accepted', ['new', 'pending']],
  ['preparing', ['new', 'pending']],
  ['cooking', ['cooking']],
  ['packed', ['packed']],
  ['ready', ['packed']],
  ['delivered', ['packed']],
  ['cancelled', ['cancelled']],
]);

/** "all" and unknown buckets match every order. */
export function matchesOnlineOrderStatusBucket(order: PosOrder, bucket: string | null | undefined): boolean {
  return BUCKETS.get(String(bucket).toLowerCase())?.includes(getOnlineOrderStage(order)) ?? true;
}

export interface OnlineOrderFilter {
  hoursAgo?: number;
  channel?: string;
  status?: string;
  search?: string;
}

export function isInOnlineOrdersList(
  order: PosOrder,
  { hoursAgo = 24, channel, status, search = '' }: OnlineOrderFilter = {},
): boolean {
  return (
    isOnlineCustomerChannelOrder(order) &&
    isListedFor(order, hoursAgo) &&
    matchesOnlineOrderChannel(order, channel) &&
    matchesOnlineOrderStatusBucket(order, status) &&
    orderMatchesSearch(order, search)
  );
}

/** The guests' own orders that pass the filter, newest first. */
export function filterOnlineCustomerOrders(
  orders: readonly PosOrder[],
  filter?: OnlineOrderFilter,
): PosOrder[] {
  return sortOrders(orders.filter((order) => isInOnlineOrdersList(order, filter)));
}
