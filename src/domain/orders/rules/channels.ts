import type { OrderSourceKey, PosOrder } from '@/domain/orders/types';
import { entityId } from '@/utils/ids';
import { isRecord, textOf } from '@/utils/serverValues';
import {
  type AnyOrder,
  asOrder,
  createdByLooksUnassigned,
  hasAcceptanceDeadline,
  orderTypeOf,
  pickCustomerTableQrFlag,
  pickGlobalQrFlag,
  pickOnlineOrderFlag,
  statusOf,
} from './fields';

/** Counter, parcel and pre-order: the guest sits at no table. */
export const isWalkUpOrder = (order: AnyOrder) =>
  ['counter', 'takeaway', 'pre-order'].includes(orderTypeOf(order));

/** A guest scanned the restaurant's one code for everybody, not that of a table. */
export function inferGlobalQrOrder(value: unknown): boolean {
  const order = asOrder(value);
  if (!order) return false;
  if (pickGlobalQrFlag(order) || String(order.orderSource).toLowerCase() === 'global_qr') return true;
  if (pickCustomerTableQrFlag(order) || !pickOnlineOrderFlag(order)) return false;
  return (
    createdByLooksUnassigned(order) &&
    ['counter', 'takeaway', 'dine-in', 'pre-order', 'delivery'].includes(orderTypeOf(order))
  );
}

/** A guest scanned the code of a table. */
export function isGuestTableQrChannel(value: unknown): boolean {
  const order = asOrder(value);
  if (!order || inferGlobalQrOrder(order)) return false;
  const type = String(order.orderType ?? order.order_type ?? '').toLowerCase();
  if (type === 'qr') return true;
  if (['counter', 'takeaway', 'pre-order'].includes(type)) return false;
  if (pickCustomerTableQrFlag(order)) return true;
  if (pickOnlineOrderFlag(order) && (type === 'dine-in' || type === '')) return true;
  return hasAcceptanceDeadline(order) && statusOf(order) === 'pending';
}

function hasTableLink(order: AnyOrder): boolean {
  if (textOf(order.tableId ?? order.table_id)) return true;
  const { table } = order;
  if (!isRecord(table)) return textOf(table) !== '';
  return [table._id, table.tableNumber, table.name].some((value) => textOf(value) !== '');
}

/** Whether the order is paid and ended by itself, not with a table's bill. */
export const isWithoutTable = (order: AnyOrder): boolean => isWalkUpOrder(order) || !hasTableLink(order);

/** Guests who pay at the end, at their table. */
export function isTableServiceOrder(order: AnyOrder): boolean {
  if (isWalkUpOrder(order)) return false;
  return ['dine-in', 'qr'].includes(orderTypeOf(order)) || hasTableLink(order);
}

/** The id of the order's table; '' when it has none. */
export function tableIdFromOrderRow(value: unknown): string {
  const order = asOrder(value);
  if (!order) return '';
  const { table } = order;
  return (
    textOf(order.tableId ?? order.table_id) ||
    (isRecord(table) ? entityId(table).trim() : typeof table === 'string' ? table.trim() : '')
  );
}

/** The tab of the orders screen that the order comes under. */
export function normalizeSourceKey(order: PosOrder): OrderSourceKey {
  if (inferGlobalQrOrder(order) || isGuestTableQrChannel(order)) return 'qr';
  if (isWalkUpOrder(order)) return 'counter';
  return orderTypeOf(order) === 'dine-in' || hasTableLink(order) ? 'dine-in' : 'counter';
}

/** The customer ordered without the restaurant's staff: on the public site, by a code, or ahead. */
export function isOnlineCustomerChannelOrder(value: unknown): boolean {
  const order = asOrder(value);
  if (!order) return false;
  if (pickOnlineOrderFlag(order) || inferGlobalQrOrder(order) || pickCustomerTableQrFlag(order)) return true;
  if (['table_qr', 'global_qr', 'pre_order'].includes(String(order.orderSource).toLowerCase())) return true;
  const type = orderTypeOf(order);
  if (['takeaway', 'pre-order', 'delivery', 'room-service', 'drive-through'].includes(type)) {
    return createdByLooksUnassigned(order);
  }
  const hasCustomer = textOf(order.customerName) !== '' || textOf(order.customerPhone) !== '';
  return type === 'counter' && hasCustomer && createdByLooksUnassigned(order);
}

export const shouldPlayQrOrderVoice = (order: unknown) =>
  isGuestTableQrChannel(order) || inferGlobalQrOrder(order);
