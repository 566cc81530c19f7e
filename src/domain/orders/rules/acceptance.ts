import { entityId } from '@/utils/ids';
import { listOf, textOf } from '@/utils/serverValues';
import { inferGlobalQrOrder, isGuestTableQrChannel } from './channels';
import {
  type AnyOrder,
  asOrder,
  createdByLooksUnassigned,
  hasAcceptanceDeadline,
  pickAddOnPendingFlag,
  pickCustomerTableQrFlag,
  pickOnlineOrderFlag,
  pickSendToKitchen,
  statusOf,
} from './fields';
import { isOrderPaidOnServer } from './payment';

const ENDED = ['cancelled', 'canceled', 'completed', 'served', 'rejected', 'declined'];

/** The one rule for a guest's order, or an addition to it, that staff still have to accept or reject. */
export function isCustomerQrPendingAccept(value: unknown): boolean {
  const order = asOrder(value);
  if (!order || entityId(order).trim() === '') return false;
  const status = statusOf(order);
  if (ENDED.includes(status) || textOf(order.qrRejectionReason ?? order.qr_rejection_reason)) return false;

  const isFromTable = pickCustomerTableQrFlag(order) === true;
  if (isFromTable && pickAddOnPendingFlag(order)) return true;
  if (status === '') return hasOnlySatDown(order);
  if (status !== 'pending') return false;
  if (isFromTable) return true;
  if (inferGlobalQrOrder(order)) return !pickSendToKitchen(order);
  return (
    pickOnlineOrderFlag(order) === true ||
    hasOnlySatDown(order) ||
    hasAcceptanceDeadline(order) ||
    (isGuestTableQrChannel(order) && pickSendToKitchen(order) === false)
  );
}

/** No lines yet, and nobody of the staff made the order. */
const hasOnlySatDown = (order: AnyOrder) =>
  listOf(order.items).length === 0 && createdByLooksUnassigned(order) && !pickSendToKitchen(order);

/** Staff find the guest at a table; whoever takes his food along is in Online Orders. */
export const waitsAtTable = (order: unknown): boolean =>
  isCustomerQrPendingAccept(order) && isGuestTableQrChannel(order);

/**
 * The guest has paid ahead and waits for an answer. Servers don't count such an order among a table's open ones. What a guest
 * wants to add doesn't wait any more once the order is paid.
 */
export function isPaidAndWaiting(value: unknown): boolean {
  const order = asOrder(value);
  return (
    order !== null &&
    statusOf(order) === 'pending' &&
    isOrderPaidOnServer(order) &&
    isCustomerQrPendingAccept(order)
  );
}

/** A guest's order at a table that is neither finished nor billed, or still waits for an answer. */
export function isOpenGuestQrOrderRow(value: unknown): boolean {
  const order = asOrder(value);
  if (isPaidAndWaiting(order)) return true;
  if (!order || order.activeQrOrder === false || textOf(order.billNumber)) return false;
  if (['cancelled', 'completed'].includes(statusOf(order)) || isOrderPaidOnServer(order)) return false;
  return isCustomerQrPendingAccept(order) || isGuestTableQrChannel(order);
}
