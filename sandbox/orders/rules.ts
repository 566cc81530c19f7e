import { withNotesOf } from '@/domain/orders/rules/notes';
import type { Order, OrderLine } from './types';

type Flags = Pick<
  Order,
  'status' | 'customerTableQrOrder' | 'onlineOrder' | 'guestQrAddOnPending' | 'paymentStatus'
>;

/** A later note joins the earlier ones, for either may tell of an allergy. */
export const withNote = (order: Order, note?: string): Order => ({
  ...order,
  customerNotes: withNotesOf(order.customerNotes, note),
});

export const isPaid = (order: Pick<Order, 'paymentStatus'>): boolean => order.paymentStatus === 'paid';
export const hasEnded = ({ status }: Pick<Order, 'status'>): boolean =>
  status === 'completed' || status === 'cancelled';
/** Whether its money counts in reports and in its customer's figures. */
export const isSold = (order: Pick<Order, 'status' | 'paymentStatus'>): boolean =>
  isPaid(order) && order.status !== 'cancelled';

export const isOpen = (order: Pick<Order, 'status' | 'paymentStatus'>): boolean =>
  !isPaid(order) && !hasEnded(order);

/** A guest's order that no staff member has accepted yet. */
export const awaitsAcceptance = (order: Flags): boolean =>
  (order.customerTableQrOrder || order.onlineOrder) && order.status === 'pending';
/** A running order to which a guest wants to add lines. */
export const addOnWaits = (order: Flags): boolean => order.customerTableQrOrder && order.guestQrAddOnPending;
export const waitsForStaff = (order: Flags): boolean => awaitsAcceptance(order) || addOnWaits(order);

export const isGuestOrder = (order: Pick<Order, 'createdBy'>): boolean => order.createdBy === null;

/** Ordered by guests themselves, at a table or away from it. */
export const isOnlineOrder = (
  order: Pick<
    Order,
    'onlineOrder' | 'globalQrOrder' | 'customerTableQrOrder' | 'orderSource' | 'createdBy' | 'orderType'
  >,
): boolean =>
  order.onlineOrder ||
  order.globalQrOrder ||
  order.customerTableQrOrder ||
  order.orderSource !== undefined ||
  (isGuestOrder(order) && ['takeaway', 'pre-order', 'delivery'].includes(order.orderType));

/** The lines that the kitchen has to cook: none before the order is accepted, none once it is cancelled. */
export const kitchenLines = (order: Pick<Order, 'items' | 'sendToKitchen' | 'status'>): OrderLine[] =>
  order.sendToKitchen && order.status !== 'cancelled'
    ? order.items.filter((line) => !line.awaitingGuestQrAddonAccept)
    : [];

/** What `lines` hold beyond `others`. A line is known by its id; its quantity may have changed. */
export function linesBeyond(lines: OrderLine[], others: OrderLine[]): OrderLine[] {
  const quantityOf = (id: string) =>
    others.reduce((sum, other) => (other._id === id ? sum + other.quantity : sum), 0);
  return lines.flatMap((line) => {
    const quantity = line.quantity - quantityOf(line._id);
    return quantity > 0 ? [{ ...line, quantity }] : [];
  });
}

/** All the lines, each id once. */
export function mergedLines(...lists: OrderLine[][]): OrderLine[] {
  const byId = new Map<string, OrderLine>();
  for (const line of lists.flat()) {
    const quantity = line.quantity + (byId.get(line._id)?.quantity ?? 0);
    byId.set(line._id, { ...line, quantity });
  }
  return [...byId.values()];
}

/** What a kitchen ticket prints as the place of an order. */
export function placeLabel({ table, orderType }: Pick<Order, 'table' | 'orderType'>): string {
  if (table) return `T${table.tableNumber}`;
  return { takeaway: 'Takeaway', delivery: 'Delivery' }[orderType as string] ?? 'Counter';
}
