import { displayInvoiceFromOrder } from '@/domain/billing/invoiceNumber';
import { isRecord, textOf } from '@/utils/serverValues';
import { normalizeSourceKey } from './rules/channels';
import { statusOrPending } from './rules/fields';
import { isOfLastHours } from './rules/listedHours';
import type { PosOrder } from './types';

/* How every screen and ticket names an order. */

/** "#A012": the guest's token, else the end of the order's number, else that of its id. */
export function orderMessengerDisplayId(order: PosOrder): string {
  const token = textOf(order.tokenNumber);
  if (token) return token.startsWith('#') ? token : `#${token}`;
  const number = textOf(order.orderNumber).replace(/^#/, '');
  if (number) return `#${number.length <= 12 ? number : number.slice(-10)}`;
  const id = textOf(order._id);
  return id.length >= 6 ? `#${id.slice(-6)}` : '#—';
}

/** '' without a table. */
export function orderMessengerTableLabel({ table }: PosOrder): string {
  const name = isRecord(table) ? textOf(table.tableNumber ?? table.name) : '';
  return name && `Table ${name}`;
}

const MOST_TABLES = 4;

/** The tables of some orders, each once, as short as a banner needs them: "T5" for table 5. */
export function shortTableLabels(orders: readonly PosOrder[]): string[] {
  const labels = orders.flatMap(({ table }) => {
    const name = isRecord(table) ? textOf(table.tableNumber) || textOf(table.name) : '';
    return name ? [/^t/i.test(name) ? name : `T${name}`] : [];
  });
  return [...new Set(labels)].slice(0, MOST_TABLES);
}

/** On one line: a guest could type a second one that reads like the app's own, such as an amount to give back. */
export const orderMessengerCustomerName = (order: PosOrder): string =>
  textOf(order.customerName).replace(/\s+/g, ' ');

/** "#A003 · Kabir" */
export const orderMessengerTitle = (order: PosOrder): string =>
  [orderMessengerDisplayId(order), orderMessengerCustomerName(order)].filter(Boolean).join(' · ');

export const orderMessengerSubtitle = (order: PosOrder): string =>
  [orderMessengerTableLabel(order), orderMessengerDisplayId(order)].filter(Boolean).join(' · ');

const isDelivery = ({ orderType, preOrderFulfillmentType }: PosOrder) =>
  [orderType, preOrderFulfillmentType].includes('delivery');

/** Guests who ordered by a code can be written to until their order has ended; while it is on its way to them, for the day. */
export function orderMessengerChatAllowed(order: PosOrder): boolean {
  if (textOf(order._id) === '' || normalizeSourceKey(order) !== 'qr') return false;
  const status = statusOrPending(order);
  return status === 'completed' ? isDelivery(order) && isOfLastHours(order, 24) : status !== 'cancelled';
}

/** What a bill that is printed again is called. */
export const orderBillInvoiceNumber = (order: PosOrder): string =>
  displayInvoiceFromOrder(order) || orderMessengerDisplayId(order).slice(1);
