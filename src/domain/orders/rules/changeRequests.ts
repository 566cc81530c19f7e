import type {
  CustomerOrderRequest,
  OrderChangeRequestRecord,
  RequestedItemChange,
} from '@/domain/orders/types';
import { isRecord } from '@/utils/serverValues';
import { asOrder } from './fields';

const isPending = (request: unknown): request is OrderChangeRequestRecord =>
  isRecord(request) && String(request.status ?? 'pending').toLowerCase() === 'pending';

/** The change or cancellation that a guest asks for and staff have not answered yet; null when there is none. */
export function pendingCustomerOrderRequest(value: unknown): CustomerOrderRequest | null {
  const order = asOrder(value);
  if (!order) return null;
  const { pendingCustomerRequest: request, pendingOrderRequest: olderForm } = order;
  if (isPending(request)) return readRequest(request, request.requestId, request.requestedAt);
  return isPending(olderForm) ? readRequest(olderForm, olderForm._id, olderForm.createdAt) : null;
}

export const hasPendingCustomerOrderRequest = (order: unknown) => pendingCustomerOrderRequest(order) !== null;

export const wantsToCancel = (order: unknown) => pendingCustomerOrderRequest(order)?.type === 'cancel';

function readRequest(request: OrderChangeRequestRecord, id: unknown, at: unknown): CustomerOrderRequest {
  return {
    requestId: asText(id),
    // Some servers write it in capitals.
    type: asText(request.type)?.toLowerCase(),
    requestedAt: asText(at),
    addedItems: asDiffItems(request.addedItems),
    removedItems: asDiffItems(request.removedItems),
    quantityChanges: asDiffItems(request.quantityChanges),
  };
}

const asText = (value: unknown) => (value == null ? undefined : String(value));
const asNumber = (value: unknown) => (value == null ? undefined : Number(value));

function asDiffItems(list: unknown): RequestedItemChange[] | undefined {
  if (!Array.isArray(list) || list.length === 0) return undefined;
  return list.map((entry: unknown) => {
    const item = isRecord(entry) ? entry : {};
    return {
      name: String(item.name || 'Item'),
      previousQuantity: asNumber(item.previousQuantity),
      requestedQuantity: asNumber(item.requestedQuantity),
      delta: asNumber(item.delta),
    };
  });
}

/** What a guest wants more of, less of, and in another quantity: "+2 Tea", "−1 Bun", "Rice: 2 → 3". */
export function requestedChanges(request: CustomerOrderRequest, arrow = ' → ') {
  const { addedItems = [], removedItems = [], quantityChanges = [] } = request;
  return {
    added: addedItems.map((item) => `+${item.requestedQuantity ?? item.delta ?? 1} ${item.name}`),
    removed: removedItems.map(
      (item) => `−${item.previousQuantity ?? Math.abs(item.delta ?? 1)} ${item.name}`,
    ),
    changed: quantityChanges.map(
      (item) => `${item.name}: ${item.previousQuantity ?? '?'}${arrow}${item.requestedQuantity ?? '?'}`,
    ),
  };
}

/** "+2 Tea · −1 Bun · Rice: 2→3"; '' for anything but a change of items. */
export function formatCustomerOrderRequestDiffSummary(
  request: CustomerOrderRequest | null | undefined,
): string {
  if (request?.type?.toLowerCase() !== 'modify') return '';
  return Object.values(requestedChanges(request, '→')).flat().join(' · ');
}
