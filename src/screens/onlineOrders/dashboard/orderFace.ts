/*
 * Chooses the card's two labels from the order's fields, with the helpers in `rules` deciding
 * type, QR flag and stage.
 */
import { inferGlobalQrOrder } from '@/domain/orders/rules/channels';
import { orderTypeOf, pickCustomerTableQrFlag } from '@/domain/orders/rules/fields';
import { getOnlineOrderStage, ONLINE_TYPE_LABELS } from '@/domain/orders/rules/onlineOrders';
import type { PosOrder } from '@/domain/orders/types';

/* The words on an online order's card for how it was ordered and how far it is. */

export function channelLabel(order: PosOrder): string {
  const type = orderTypeOf(order);
  // The order of tests matters: a type with its own label wins, then the table flag. An order that
  // is also a global QR order still reads "Table QR". Without either, `label` is false or
  // undefined and the type decides below.
  const label = ONLINE_TYPE_LABELS[type] ?? (pickCustomerTableQrFlag(order) && 'Table QR');
  if (label) return label;
  if (!inferGlobalQrOrder(order)) return { 'dine-in': 'Dine-in', counter: 'Counter' }[type] ?? 'Online';
  if (type === 'counter') return 'Counter QR';
  return type === 'dine-in' && order.nameOnlyDineIn ? 'Dine-in (name)' : 'Store QR';
}

const BADGES = {
  pending: { label: 'New', variant: 'warning' },
  new: { label: 'New', variant: 'warning' },
  cooking: { label: 'Cooking', variant: 'info' },
  packed: { label: 'Packed', variant: 'success' },
  cancelled: { label: 'Cancelled', variant: 'danger' },
} as const;

export const statusBadge = (order: PosOrder) => BADGES[getOnlineOrderStage(order)];
