/*
 * Turns an order into what its card shows: urgency, badges, lines, a summary and details. These
 * are functions of the order and, where waiting or age matters, of the server's clock; they change
 * nothing and draw nothing. Most fields may be missing or of an unexpected kind, so values pass
 * through helpers such as `textOf` and `formatDecimal`, and an empty text stands for "leave this
 * out". `summaryOf` takes the result of `linesOf`, so lines that were dropped there aren't counted
 * either.
 */
import { orderMessengerTableLabel } from '@/domain/orders/orderMessenger';
import { isCustomerQrPendingAccept } from '@/domain/orders/rules/acceptance';
import { countOfItems } from '@/domain/orders/rules/cartLines';
import { normalizeSourceKey } from '@/domain/orders/rules/channels';
import { destinationOf } from '@/domain/orders/rules/destination';
import { isPreOrder, pickAddOnPendingFlag, statusOrPending } from '@/domain/orders/rules/fields';
import { notesOf } from '@/domain/orders/rules/notes';
import {
  deliveryChargeOf,
  formatPaymentMethodLabel,
  isOrderPaidOnServer,
} from '@/domain/orders/rules/payment';
import { givenName } from '@/domain/orders/rules/printableNames';
import { orderWithinHoursAgo } from '@/domain/orders/rules/search';
import { isOrderInActivePrimaryTab } from '@/domain/orders/rules/tabs';
import type { PosOrder, PosOrderItem } from '@/domain/orders/types';
import { fulfillmentTypeLabel } from '@/domain/preorders/fulfillment';
import { serverNow } from '@/server/session/serverClock';
import { formatWholeRupees } from '@/utils/money';
import { formatDecimal, isRecord, textOf } from '@/utils/serverValues';
import { formatAbsolute, formatDate, formatTimeOnly, parseTimestamp } from '@/utils/timeFormatter';

/* The texts on an order's card. */

export interface OrderBadge {
  label: string;
  variant: 'success' | 'warning' | 'danger' | 'neutral' | 'info';
}

/**
 * For codes without a label of their own: "on-hold" becomes "on hold".
 */
const inWords = (code: string) => code.replaceAll('-', ' ');

// ---------------------------------------------------------------------------------------------------------- how urgent

export type Urgency = 'normal' | 'warning' | 'urgent';

const MINUTE_MS = 60_000;

/** How long the order has waited; null if unknown. A pre-order waits from the time for which it was made. */
export function minutesWaited(order: PosOrder, nowMs = serverNow()): number | null {
  // A pre-order without a readable scheduled time falls back to when it was created. Before the
  // scheduled time the result is negative, which stays below every limit of `orderUrgency`.
  const since = (isPreOrder(order) && parseTimestamp(order.scheduledAt)) || parseTimestamp(order.createdAt);
  return since ? (nowMs - since.getTime()) / MINUTE_MS : null;
}

export function orderUrgency(order: PosOrder, nowMs = serverNow()): Urgency {
  const minutes = minutesWaited(order, nowMs);
  const status = statusOrPending(order);
  // The cases below depend on their order, and each limit itself still belongs to the calmer side.
  // A ready order is normal at 5 minutes, a warning at 15 and urgent at 16. An order in another
  // state can only become a warning, after 12 minutes and while it belongs to an active tab.
  if (minutes === null || status === 'cancelled') return 'normal';
  if (status === 'ready' && minutes > 15) return 'urgent';
  if (status === 'ready' && minutes > 5) return 'warning';
  return minutes > 12 && isOrderInActivePrimaryTab(order) ? 'warning' : 'normal';
}

// -------------------------------------------------------------------------------------------------------------- badges

const STATUSES = new Map<string, OrderBadge>([
  ['pending', { label: 'Pending', variant: 'neutral' }],
  ['confirmed', { label: 'Confirmed', variant: 'info' }],
  ['preparing', { label: 'Preparing', variant: 'warning' }],
  ['preparation', { label: 'Preparing', variant: 'warning' }],
  ['cooking', { label: 'Cooking', variant: 'warning' }],
  ['ready', { label: 'Ready', variant: 'warning' }],
  ['served', { label: 'Served', variant: 'info' }],
  ['completed', { label: 'Completed', variant: 'success' }],
  ['cancelled', { label: 'Cancelled', variant: 'danger' }],
]);

/**
 * Keys are in capitals because `preOrderBadge` converts the state before it looks here.
 */
const PRE_ORDER_STATUSES = new Map<string, OrderBadge>([
  ['DRAFT', { label: 'Draft', variant: 'neutral' }],
  ['CONFIRMED', { label: 'Confirmed', variant: 'info' }],
  ['PAYMENT_PENDING', { label: 'Payment pending', variant: 'warning' }],
  ['SCHEDULED', { label: 'Scheduled', variant: 'info' }],
  ['PREPARING', { label: 'Preparing', variant: 'warning' }],
  ['READY_FOR_PICKUP', { label: 'Ready', variant: 'warning' }],
  ['OUT_FOR_DELIVERY', { label: 'Out for delivery', variant: 'info' }],
  ['COMPLETED', { label: 'Completed', variant: 'success' }],
  ['CANCELLED', { label: 'Cancelled', variant: 'danger' }],
  ['NO_SHOW', { label: 'No show', variant: 'danger' }],
]);

/**
 * Tells orders that guests placed by QR code from those of staff; both the waiting badge and
 * `canAccept` depend on it.
 */
const isGuests = (order: PosOrder) => normalizeSourceKey(order) === 'qr';

/** True also if the guest waits only for added dishes to be accepted. */
function waitsForStaff(order: PosOrder): boolean {
  if (!isGuests(order)) return false;
  return statusOrPending(order) === 'pending' || pickAddOnPendingFlag(order) === true;
}

/**
 * Stricter than `waitsForStaff`: the order also needs an id and has to pass the shared rule for
 * acceptance. So an order may carry the waiting badge without having the button.
 */
export const canAccept = (order: PosOrder): boolean =>
  textOf(order._id) !== '' && isGuests(order) && isCustomerQrPendingAccept(order);

function statusBadge(order: PosOrder, waiting: string): OrderBadge {
  // Comes before the state itself, so a confirmed order with added dishes shows that staff have
  // something to do instead of "Confirmed".
  if (waitsForStaff(order)) return { label: waiting, variant: 'warning' };
  const known = STATUSES.get(inWords(statusOrPending(order)));
  // An unknown state is shown as it was sent, cut to 14 characters to keep the badge short:
  // "waiting-for-rider" becomes "waiting for ri".
  return known ?? { label: inWords(textOf(order.status)).slice(0, 14), variant: 'neutral' };
}

function preOrderBadge(order: PosOrder): OrderBadge | undefined {
  const status = textOf(order.preOrderStatus).toUpperCase();
  if (!isPreOrder(order) || !status) return undefined;
  // A pre-order that was packed before it was paid keeps the state "scheduled", though it is completed.
  if (status === 'SCHEDULED' && statusOrPending(order) === 'completed') return undefined;
  // A state that isn't in the list is still shown, in capitals: "on_hold" gives "ON HOLD".
  return PRE_ORDER_STATUSES.get(status) ?? { label: status.replaceAll('_', ' '), variant: 'neutral' };
}

/**
 * Being paid is decided first, so an outdated `paymentStatus` of "due" can't mark a paid order as
 * unpaid. Without any payment status there is no badge.
 */
export function paymentBadge(order: PosOrder): OrderBadge | undefined {
  if (isOrderPaidOnServer(order)) return { label: 'Paid', variant: 'success' };
  const status = textOf(order.paymentStatus).toLowerCase();
  if (['pending', 'unpaid', 'due'].includes(status)) return { label: 'Unpaid', variant: 'warning' };
  return status ? { label: inWords(status), variant: 'neutral' } : undefined;
}

/**
 * `waiting` is the text for an order to be accepted. If a pre-order's two states have the same text, it is shown
 * once.
 */
export function badgesOf(order: PosOrder, waiting: string): OrderBadge[] {
  const badges = [statusBadge(order, waiting), preOrderBadge(order), paymentBadge(order)].filter(
    (badge) => !!badge,
  );
  // Keeps a badge only where its label occurs first. For "Confirmed", "Confirmed", "Unpaid" the
  // second finds place 0 instead of its own place 1 and goes; the colour of the first one stays.
  const isFirst = ({ label }: OrderBadge, place: number) =>
    badges.findIndex((badge) => badge.label === label) === place;
  return badges.filter(isFirst);
}

// --------------------------------------------------------------------------------------------------------------- lines

export interface CardLine {
  /**
   * Identifies the line in the drawn list: the item's id or, without one, its place in the order.
   */
  key: string;
  name: string;
  quantity: number;
  /**
   * For one piece, not for the whole line.
   */
  price: number;
  /** How far the kitchen has got with it. */
  status: string;
  notes: string;
  /** The guest wants to add this dish, and staff haven't accepted it yet. */
  waitsForStaff: boolean;
}

/**
 * The name stored with the order comes before the menu's current one. `??` passes over
 * `snapshotName` only if it is null or undefined, so an empty one leads on to the menu's dish and
 * not to `customName`. `menuItem` is read only if it is an object.
 */
function nameOf({ snapshotName, customName, menuItem, name }: PosOrderItem): string {
  const dish = isRecord(menuItem) ? textOf(menuItem.name) : '';
  return textOf(snapshotName ?? customName) || dish || textOf(name) || 'Item';
}

export function linesOf({ items }: PosOrder): CardLine[] {
  // Anything but a list counts as no items, so a malformed order can still be shown. Places are
  // given out before the filter below, so a dropped line doesn't change the keys of the others.
  const lines = (Array.isArray(items) ? items : []).map((item, place) => {
    const status = textOf(item.status).toLowerCase();
    return {
      key: textOf(item._id) || String(place),
      name: nameOf(item),
      quantity: formatDecimal(item.quantity ?? item.qty),
      price: formatDecimal(item.price),
      status: status === 'pending' ? '' : inWords(status),
      notes: textOf(item.notes),
      waitsForStaff: item.awaitingGuestQrAddonAccept === true,
    };
  });
  // An item with a quantity of 0 was taken off the order. `qty` is read only where `quantity` is
  // missing, so a `quantity` of 0 isn't overruled by it.
  return lines.filter(({ quantity }) => quantity > 0);
}

// ------------------------------------------------------------------------------------------------------------- summary

const SOURCES = { counter: 'Counter', 'dine-in': 'Dine-in', qr: 'Customer QR' };

/**
 * Each key that `normalizeSourceKey` can return needs its label in `SOURCES`.
 */
export const sourceLabel = (order: PosOrder): string => SOURCES[normalizeSourceKey(order)];

function scheduledTime({ scheduledAt }: PosOrder): string {
  // A missing or unreadable time gives an empty text, which `appointmentOf` then leaves out.
  const date = parseTimestamp(scheduledAt);
  if (!date) return '';
  return formatDate(date, 'en-IN', {
    weekday: 'short',
    day: 'numeric',
    month: 'short',
    hour: '2-digit',
    minute: '2-digit',
    hour12: true,
  });
}

/** "Tue, 5 Mar, 08:00 pm" and "Pickup" for a pre-order; empty for other orders. */
export const appointmentOf = (order: PosOrder): string[] =>
  isPreOrder(order)
    ? [scheduledTime(order), fulfillmentTypeLabel(order.preOrderFulfillmentType)].filter(Boolean)
    : [];

/** With the date where the order is older than a day: customers pay some a month later. */
const timeOf = (order: PosOrder): string =>
  orderWithinHoursAgo(order, 24)
    ? formatTimeOnly(order.createdAt)
    : formatAbsolute(order.createdAt, { includeTime: true, now: serverNow() });

export function summaryOf(order: PosOrder, lines: readonly CardLine[]): string {
  // Adds up pieces, not lines: a line of 2 and a line of 1 give "3 items". With a sum of 0 the
  // count is left out.
  const count = lines.reduce((sum, { quantity }) => sum + quantity, 0);
  return [
    ...appointmentOf(order),
    orderMessengerTableLabel(order),
    isPreOrder(order) ? 'Pre-order' : sourceLabel(order),
    timeOf(order),
    count > 0 && countOfItems(count),
  ]
    .filter(Boolean)
    .join(' · ');
}

/** "—" if the server sent no total. */
export const totalOf = ({ totalAmount }: PosOrder): string =>
  formatWholeRupees(totalAmount == null ? Number.NaN : formatDecimal(totalAmount));

// ------------------------------------------------------------------------------------------------------------- details

/** A part of a detail, with its title in bold before the text. */
interface DetailPart {
  title?: string;
  /**
   * Empty if the order has no such value; `present` then removes the part.
   */
  text: string;
}

export interface Detail {
  parts: DetailPart[];
  /**
   * Makes the card draw the detail in italics.
   */
  isNote?: boolean;
}

/** What the total is made of; nothing if it is just what the dishes cost. */
export function amountsOf(order: PosOrder): DetailPart[] {
  // The title goes into the text itself, not into `title`, so it isn't drawn in bold. Amounts of 0
  // or less give an empty text.
  const amount = (title: string, value: unknown): DetailPart => {
    const rupees = formatDecimal(value);
    return { text: rupees > 0 ? `${title} ${formatWholeRupees(rupees)}` : '' };
  };
  const steps = present([
    amount('GST', order.taxAmount),
    amount('Discount', order.discountAmount),
    amount('Delivery', deliveryChargeOf(order)),
  ]);
  // The subtotal is added only if something changes it. A subtotal of 100 with a GST of 5 gives
  // "Subtotal ₹100" and "GST ₹5"; the subtotal alone gives an empty list.
  return steps.length > 0 ? present([amount('Subtotal', order.subtotal), ...steps]) : [];
}

/** The lines below the dishes: guest, the numbers of bill and ticket, payment, address. Empty ones are left out. */
export function detailsOf(order: PosOrder): Detail[] {
  // `givenName` doesn't let every text pass as a name: "Dine-in" gives none. The phone number then
  // stands alone, under its own title.
  const name = givenName(order.customerName);
  const phone = textOf(order.customerPhone);
  // Brings "pay_later" into the form "pay later", which is compared below.
  const method = textOf(order.paymentMethod).toLowerCase().replaceAll('_', ' ');
  const details: Detail[] = [
    { parts: [{ title: name ? 'Customer' : 'Phone', text: [name, phone].filter(Boolean).join(' · ') }] },
    {
      parts: [
        { title: 'Invoice', text: textOf(order.billNumber) },
        { title: 'KOT', text: textOf(order.kotNumber) },
        { title: 'Payment', text: method === 'pay later' ? 'Pay later' : formatPaymentMethodLabel(method) },
      ],
    },
    { parts: amountsOf(order) },
    { parts: destinationOf(order) },
    { parts: [{ title: 'Notes', text: notesOf(order) }], isNote: true },
  ];
  // Empty parts have to go first: only then does a detail with nothing to say have no parts and
  // drop out. The card relies on this when it takes a row's key from its first part.
  return details
    .map((detail) => ({ ...detail, parts: present(detail.parts) }))
    .filter(({ parts }) => parts.length > 0);
}

/**
 * Being a `const`, it exists only once the module has run down to here. The functions above may
 * use it because they are called later; a call while the module loads would throw.
 */
const present = (parts: DetailPart[]) => parts.filter(({ text }) => text);
