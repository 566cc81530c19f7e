import type { PosOrder } from '@/domain/orders/types';
import { entityId } from '@/utils/ids';
import { isRecord, readFlag, textOf } from '@/utils/serverValues';

/** Names and flags under which some servers and push messages send the same things. */
interface OtherSpellings {
  table_id?: unknown;
  order_type?: unknown;
  payment_state?: unknown;
  paid?: unknown;
  table_qr_acceptance_deadline_at?: unknown;
  qr_rejection_reason?: unknown;
}

export type AnyOrder = PosOrder & OtherSpellings;

/** The record, if the value is one: tables and events carry ids, or nothing, in an order's place. */
export function asOrder(value: unknown): AnyOrder | null {
  return isRecord(value) ? (value as AnyOrder) : null;
}

/** The first of the fields that can be read as a flag; undefined when none can, which is not the same as false. */
export function recordBool(record: object, ...names: string[]): boolean | undefined {
  for (const name of names) {
    const flag = readFlag((record as Record<string, unknown>)[name]);
    if (flag !== undefined) return flag;
  }
  return undefined;
}

export const pickSendToKitchen = (order: AnyOrder) => recordBool(order, 'sendToKitchen', 'send_to_kitchen');
export const pickCustomerTableQrFlag = (order: AnyOrder) =>
  recordBool(order, 'customerTableQrOrder', 'customer_table_qr_order');
export const pickOnlineOrderFlag = (order: AnyOrder) => recordBool(order, 'onlineOrder', 'online_order');
export const pickGlobalQrFlag = (order: AnyOrder) => recordBool(order, 'globalQrOrder', 'global_qr_order');
export const pickAddOnPendingFlag = (order: AnyOrder) =>
  recordBool(order, 'guestQrAddOnPending', 'guest_qr_add_on_pending');

export function hasAcceptanceDeadline(order: AnyOrder): boolean {
  const deadline = order.tableQrAcceptanceDeadlineAt ?? order.table_qr_acceptance_deadline_at;
  return deadline != null && deadline !== '';
}

export const statusOf = (order: AnyOrder) => String(order.status ?? '').toLowerCase();
export const statusOrPending = (order: AnyOrder) => statusOf(order) || 'pending';
export const orderTypeOf = (order: AnyOrder) => String(order.orderType ?? '').toLowerCase();

export const isPreOrder = (order: PosOrder): boolean => orderTypeOf(order) === 'pre-order';

/** A sale that waited on this device gets another id from the server. */
export const isSameOrder = (a: PosOrder, b: PosOrder): boolean =>
  entityId(a) === entityId(b) || (!!a.clientOrderId && a.clientOrderId === b.clientOrderId);

/** A guest's order has no creator. */
export function createdByLooksUnassigned({ createdBy }: AnyOrder): boolean {
  if (createdBy == null || createdBy === '') return true;
  return isRecord(createdBy) && textOf(createdBy._id) === '';
}

/** When the order was made, in milliseconds; 0 when that can't be read. */
export function createdAtMs({ createdAt }: AnyOrder): number {
  return new Date(createdAt ?? 0).getTime() || 0;
}
