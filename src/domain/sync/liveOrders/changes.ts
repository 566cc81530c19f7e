/*
 * Changes to orders are shown at once as far as the event carries them, and then as little as
 * possible is read again. An event without an order's id leads to a reading of the lists; a patch
 * leads either to that or to a reading of the one order and the online lists. A guest's request
 * goes through `handleOrderUpdated` first, so that the order is up to date before staff are called
 * to it.
 */
import type { PosOrder } from '@/domain/orders/types';
import { followTicketsAhead } from '@/domain/printing/tickets';
import { playGuestQrIncomingAlert } from '@/domain/voice/guestQrAlert';
import { refetchLists } from '@/server/cache/refetchLists';
import { entityId } from '@/utils/ids';
import { isRecord, listOf, textOf, type UnknownRecord } from '@/utils/serverValues';
import { firstTime } from './firstTime';
import { alertWaiters, callWaitersToRequest, tellGuestRequest, tellRevisedOrder } from './notices';
import { refreshOrdersSoon } from './refresh';
import { refreshAround, showOrderChange } from './shownOrders';

/** Any change of an order, told with the order, a part of it, or without. */
export function handleOrderUpdated(payload?: unknown): void {
  const orderId = entityId(payload);
  if (!isRecord(payload) || !orderId) {
    refreshOrdersSoon();
    return;
  }
  showOrderChange(orderId, payload);
  refreshAround(payload);
  void followTicketsAhead(orderId);
}

const PATCHED = ['status', 'paymentStatus', 'totalAmount', 'orderNumber', 'version', 'updatedAt'] as const;
const HEAVY = ['items', 'table', 'tables', 'paymentstatus', 'status'];

/** Brings some fields of an order. Of other fields it only tells that they have changed: those have to be read. */
export function handleOrderPatch(patch: unknown): void {
  const orderId = isRecord(patch) ? textOf(patch.orderId) : '';
  if (!isRecord(patch) || !orderId) return;
  // Fields that are null or absent are dropped, so a patch can't blank what is shown: `{ status:
  // 'ready', version: null }` changes just the status.
  showOrderChange(
    orderId,
    Object.fromEntries(PATCHED.flatMap((name) => (patch[name] == null ? [] : [[name, patch[name]]]))),
  );
  if (shouldFullRefetchAfterPatch(patch)) {
    refreshOrdersSoon();
    return;
  }
  refetchLists(['order', orderId], 'online-orders');
}

/**
 * When in doubt, the answer is yes: also where the patch doesn't say what changed. `['notes']`
 * without a status gives false, `['Items']` gives true, since names are compared in lower case.
 */
function shouldFullRefetchAfterPatch({ changedFields, status, paymentStatus }: UnknownRecord): boolean {
  if (!Array.isArray(changedFields) || changedFields.length === 0) return true;
  if (status != null || paymentStatus != null) return true;
  return changedFields.some((field) => HEAVY.includes(String(field).toLowerCase()));
}

const isNewRequest = firstTime();

/** A guest asks staff to change or cancel an order. */
export function handleCustomerOrderRequest(payload: unknown): void {
  const event = isRecord(payload) ? payload : {};
  const request = isRecord(event.request) ? event.request : {};
  const order: PosOrder = isRecord(event.order) ? event.order : event;
  handleOrderUpdated(order);
  // The request's own id goes first, so that a second request for the same order alerts again.
  // With neither id the key is empty, and `firstTime` takes that as new each time.
  const id = entityId(request) || entityId(order);
  if (!isNewRequest(id)) return;
  const key = `customer-request:${id}`;
  alertWaiters(key);
  tellGuestRequest(key, order, describeRequest(request));
  callWaitersToRequest(key, order, isChange(request) ? 'change_request' : 'cancel_request');
}

const MOST_CHANGES = 4;

const isChange = ({ type }: UnknownRecord) => textOf(type).toLowerCase() === 'modify';

function describeRequest(request: UnknownRecord): string {
  if (!isChange(request)) return 'Customer wants to cancel order';
  const recordsIn = (name: string) => listOf(request[name]).filter(isRecord);
  const nameOf = ({ name }: UnknownRecord) => textOf(name) || 'item';
  // The order of these groups decides what is cut: with three added and two removed items, the
  // second removed one is no longer told.
  const changes = [
    ...recordsIn('addedItems').map((item) => `+${item.requestedQuantity ?? item.delta ?? 1} ${nameOf(item)}`),
    ...recordsIn('removedItems').map(
      (item) => `−${item.previousQuantity ?? Math.abs(Number(item.delta ?? 1))} ${nameOf(item)}`,
    ),
    ...recordsIn('quantityChanges').map(
      (item) => `${nameOf(item)}: ${item.previousQuantity ?? '?'}→${item.requestedQuantity ?? '?'}`,
    ),
  ];
  if (changes.length === 0) return 'Customer wants to modify order';
  return `Modify: ${changes.slice(0, MOST_CHANGES).join(' · ')}`;
}

/** A change that a guest asked for was accepted: the kitchen has to look at the order again, each time. */
export function handleOrderModified(): void {
  // The time makes each key different; with a fixed key a second change could be taken for a
  // repetition.
  void playGuestQrIncomingAlert({ dedupeKey: `order-modified:${Date.now()}` });
  tellRevisedOrder();
  refreshOrdersSoon();
}
