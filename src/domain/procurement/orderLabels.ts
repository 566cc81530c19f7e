import type { ThemeColors } from '@/theme';
import { formatInr, poHasQuotedPricing, poReceivedAmount } from './amounts';
import { dateNow, formatPoDate, formatPoDateShort, isSameDay, readDay } from './dates';
import type { PurchaseOrder } from './types';

/* What screens and papers say of an order. */

type Tone = keyof ThemeColors['badge'];

/** What a pill says, and its colour. */
export type State = readonly [label: string, tone: Tone];

interface StatusWords {
  /** In the list of orders and on the order's own screen. */
  list: State;
  /** In the hub, where goods are received, if it differs. */
  hub?: State;
  /** On the vendor's paper, if it differs. */
  paper?: string;
  payment: string;
  delivery: string;
  hubDelivery?: string;
  /** Beside a value of 0. */
  noValue?: string;
}

const STATUSES = {
  draft: { list: ['Draft', 'neutral'], payment: 'Not billed', delivery: 'Not scheduled' },
  sent: {
    list: ['Sent', 'info'],
    hub: ['Awaiting receipt', 'warning'],
    payment: 'Unpaid',
    delivery: 'Expected soon',
  },
  partially_received: {
    list: ['Partial', 'warning'],
    hub: ['In progress', 'info'],
    paper: 'Partially received',
    payment: 'Partial',
    delivery: 'In transit',
    hubDelivery: 'Receiving in progress',
    noValue: 'Partial receipt',
  },
  received: {
    list: ['Received', 'success'],
    payment: 'Bill pending',
    delivery: 'Delivered',
    noValue: 'Fully received',
  },
  cancelled: { list: ['Cancelled', 'error'], payment: 'Not billed', delivery: 'Not scheduled' },
} satisfies Record<string, StatusWords>;

/** A status that this version of the app doesn't know reads like a draft. */
export const orderWords = (status: string): StatusWords =>
  (STATUSES as Record<string, StatusWords>)[status] ?? STATUSES.draft;

export const poPaymentLabel = (status: string): string => orderWords(status).payment;

export function lookOf([label, tone]: State, colors: ThemeColors) {
  if (tone === 'neutral') return { label, bg: colors.surfaceMuted, fg: colors.textSecondary };
  return { label, bg: colors[`${tone}Bg`], fg: colors[tone] };
}

/** A colour at 20 %, for borders. */
export const faint = (color: string): string => `${color}33`;

export function poStatusTheme(status: string, colors: ThemeColors) {
  const { list } = orderWords(status);
  const look = lookOf(list, colors);
  const borders: Partial<Record<Tone, string>> = { neutral: colors.border, info: colors.primaryTintBorder };
  return { ...look, border: borders[list[1]] ?? faint(look.fg) };
}

export function receivingStatusMeta({ status }: PurchaseOrder, colors: ThemeColors) {
  const { list, hub = list } = orderWords(status);
  return lookOf(hub, colors);
}

export function poExpectedDeliveryLabel({ status, updatedAt, createdAt }: PurchaseOrder): string {
  const date = status === 'received' && (updatedAt || createdAt);
  return [orderWords(status).delivery, date && formatPoDate(date)].filter(Boolean).join(' ');
}

/** Whether more goods may come. */
export const isOpenOrder = ({ status }: PurchaseOrder): boolean =>
  status !== 'received' && status !== 'cancelled';

/** What people know an order by: the end of its id. */
export const purchaseOrderShortId = (id: string): string => id.slice(-8).toUpperCase() || '—';

/** "PO-2026-2C7E". */
export function formatPoNumber({ _id, createdAt }: Pick<PurchaseOrder, '_id' | 'createdAt'>): string {
  const year = (readDay(createdAt) ?? new Date()).getFullYear();
  return `PO-${year}-${purchaseOrderShortId(_id).slice(-4)}`;
}

/** Counts lines, not quantities: one is received as soon as any of it has come. */
export function poItemReceiveProgress({ items }: PurchaseOrder) {
  const receivedItems = items.filter(({ receivedQuantity }) => receivedQuantity > 0).length;
  return { receivedItems, totalItems: items.length, ratio: receivedItems / Math.max(1, items.length) };
}

/** What an order comes to, in words where there is no amount. */
export function purchaseValueDisplay(
  amount: number,
  order: PurchaseOrder,
): { amount: string; label: string } {
  const { status } = order;
  const hasCome = poReceivedAmount(order) > 0;
  if (!hasCome && !poHasQuotedPricing(order)) {
    const label = status === 'received' ? 'Received without quoted value' : 'Price not set';
    return { amount: '—', label };
  }
  const value = Number.isFinite(amount) ? Math.max(0, amount) : 0;
  const valueLabel = hasCome ? 'Bill value' : 'Purchase value';
  const label = value > 0 ? valueLabel : (orderWords(status).noValue ?? 'Awaiting invoice');
  return { amount: `₹${formatInr(value)}`, label };
}

export type ReceivingPriority = 'completed' | 'cancelled' | 'partial' | 'overdue' | 'due_today' | 'new';

const TWO_DAYS_MS = 2 * 86_400_000;

export function poReceivingPriority({ status, createdAt }: PurchaseOrder): ReceivingPriority {
  if (status === 'received') return 'completed';
  if (status === 'cancelled') return 'cancelled';
  if (status === 'partially_received') return 'partial';
  const now = dateNow();
  const created = createdAt ? readDay(createdAt) : now;
  if (status !== 'draft') {
    return created && now.getTime() - created.getTime() > TWO_DAYS_MS ? 'overdue' : 'due_today';
  }
  return created && isSameDay(created, now) ? 'due_today' : 'new';
}

export const lastChange = ({ updatedAt, createdAt }: PurchaseOrder) => updatedAt || createdAt;

export function poDeliveryExpectation(order: PurchaseOrder): string {
  const priority = poReceivingPriority(order);
  if (priority === 'completed') return `Completed ${formatPoDateShort(lastChange(order))}`;
  const words = {
    cancelled: STATUSES.cancelled.list[0],
    overdue: 'Overdue',
    due_today: 'Expected today',
    partial: STATUSES.partially_received.hubDelivery,
    new: 'Scheduled',
  };
  return words[priority];
}
