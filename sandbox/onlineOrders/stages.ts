/*
 * Tells whether an order passes a filter by channel, by stage or by search text. `stageOf` gives
 * each order exactly one stage, and `stagesShown` says which stages a filter lets through.
 */
import { hasEnded, waitsForStaff } from '../orders/rules';
import type { Order } from '../orders/types';

type Stage = 'pending' | 'new' | 'cooking' | 'packed' | 'cancelled';

/**
 * The first test that fits decides, so the order of the tests counts: a cancelled order stays
 * "cancelled" even if it was packed before.
 */
function stageOf(order: Order): Stage {
  const { status, fulfillmentStage } = order;
  if (status === 'cancelled') return 'cancelled';
  if (hasEnded(order) || status === 'ready' || status === 'served' || fulfillmentStage === 'packed') {
    return 'packed';
  }
  if (fulfillmentStage === 'cooking') return 'cooking';
  // Being prepared without the cooking mark still counts as new, and is never pending, even when
  // `waitsForStaff` holds.
  if (status === 'preparing') return 'new';
  return waitsForStaff(order) || status === 'pending' ? 'pending' : 'new';
}

/** What each filter of the channel shows; all of them when it isn't known. */
const channels = new Map<string, (order: Order) => boolean>([
  ['delivery', (order) => order.orderType === 'delivery'],
  ['takeaway', (order) => order.orderType === 'takeaway'],
  ['pre-order', (order) => order.orderType === 'pre-order'],
  ['qr-table', (order) => order.customerTableQrOrder],
  ['qr-global', (order) => order.globalQrOrder],
  ['counter', (order) => order.globalQrOrder && order.orderType === 'counter'],
  ['dine-in', (order) => order.orderType === 'dine-in'],
]);

/**
 * `??` steps in only when the channel is unknown; a false from a known one stays false.
 */
export const isInChannel = (order: Order, channel: string): boolean =>
  channels.get(channel.toLowerCase())?.(order) ?? true;

/** "new" shows what waits for staff, too; a filter that isn't known shows everything. */
const stagesShown = new Map<string, Stage[]>([
  ['pending', ['pending']],
  ['new', ['pending', 'new']],
  ['cooking', ['cooking']],
  ['packed', ['packed']],
  ['cancelled', ['cancelled']],
]);

/**
 * A pending order passes "new", but a new one doesn't pass "pending". Upper and lower case don't
 * matter.
 */
export const hasStage = (order: Order, filter: string): boolean =>
  stagesShown.get(filter.toLowerCase())?.includes(stageOf(order)) ?? true;

export function matchesSearch(order: Order, search: string): boolean {
  const wanted = search.trim().toLowerCase();
  const texts = [
    order.orderNumber,
    order.tokenNumber ?? '',
    order.table?.tableNumber ?? '',
    order.customerName,
    order.customerPhone,
    ...order.items.map((line) => line.snapshotName),
  ];
  // Part of one text is enough: "12" finds table 12 as well as a phone number with 12 in it.
  return texts.some((text) => text.toLowerCase().includes(wanted));
}
