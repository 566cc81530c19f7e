import { useMutation } from '@tanstack/react-query';
import { patchTablesQrAcceptOptimistic } from '@/domain/tables/cachedTables';
import { ids } from '@/platform/ids';
import { capturePosEvent } from '@/platform/telemetry';
import { stopFetches } from '@/server/cache/cachedRows';
import { describeError, getHttpStatus, isOfflineQueuedError } from '@/server/http';
import { orderAPI } from './api';
import { readCreatedOrder, readOrder } from './replies';
import type { CreateOrderPayload, OrderLineItem } from './types';
import {
  afterItemsAdded,
  afterOrderCreated,
  afterOrderPaid,
  afterOrderStatusChanged,
  afterPreOrderCompleted,
  patchOrderListsConfirmPending,
} from './writes';

interface Intent {
  /** Made for the first attempt when the caller has none. */
  idempotencyKey?: string;
}

/** What the user means once keeps its key: the same variables sent again count once. */
function ensureMutationIdempotencyKey(intent: Intent): string {
  intent.idempotencyKey ||= ids.uuid();
  return intent.idempotencyKey;
}

/** Without a network it is the HTTP client that decides what becomes of a write, not the cache. */
const always = { networkMode: 'always' } as const;

export function useCreateOrder() {
  return useMutation({
    ...always,
    mutationFn: (payload: CreateOrderPayload) => orderAPI.createOrder(payload),
    onSuccess: ({ data }, payload) => afterOrderCreated(payload, readCreatedOrder(data)),
    onError: (error, { clientOrderId }) => {
      if (!clientOrderId) return;
      const status = getHttpStatus(error);
      const failure = { clientOrderId, phase: 'create', status };
      if (status === 400 || status === 422) {
        capturePosEvent('order_failed', { ...failure, reason: 'validation' }, 'warning');
      } else {
        capturePosEvent(
          'order_failed',
          { ...failure, reason: 'api', message: describeError(error) },
          'error',
        );
      }
    },
  });
}

interface StatusChange extends Intent {
  id: string;
  status: string;
  /** The table whose tile changes at once. */
  tableId?: string;
  qrRejectionReason?: string;
  acceptGuestQrAddOns?: boolean;
}

export function useUpdateOrderStatus() {
  return useMutation({
    ...always,
    mutationFn: (change: StatusChange) =>
      orderAPI.updateOrderStatus(change.id, change.status, {
        idempotencyKey: ensureMutationIdempotencyKey(change),
        qrRejectionReason: change.qrRejectionReason,
        acceptGuestQrAddOns: change.acceptGuestQrAddOns,
      }),
    onMutate: ({ id, status, tableId }) => {
      if (status.toLowerCase() !== 'confirmed') return undefined;
      // A reply on its way would show the order as waiting again.
      for (const list of ['orders', 'tables']) stopFetches([list]);
      const accepted = { status: 'confirmed', sendToKitchen: true };
      const ways = [patchOrderListsConfirmPending(id), patchTablesQrAcceptOptimistic(tableId, id, accepted)];
      return () => {
        for (const undo of ways) undo();
      };
    },
    onError: (error, _change, undo) => {
      if (!undo || isOfflineQueuedError(error)) return;
      undo();
      // For the fetches that were stopped, and because the server may have done it all the same.
      afterOrderStatusChanged();
    },
    onSuccess: afterOrderStatusChanged,
  });
}

interface Payment extends Intent {
  id: string;
  paymentMethod: string;
  tableId?: string;
}

export function useMarkPaid() {
  return useMutation({
    ...always,
    mutationFn: (payment: Payment) =>
      orderAPI.markOrderAsPaid(payment.id, payment.paymentMethod, {
        idempotencyKey: ensureMutationIdempotencyKey(payment),
      }),
    onSuccess: ({ data }, { id, tableId }) => afterOrderPaid(id, tableId, readOrder(data)),
  });
}

export function useCompletePreOrder() {
  return useMutation({
    ...always,
    mutationFn: (completion: Intent & { id: string }) =>
      orderAPI.updatePreOrderStatus(completion.id, 'COMPLETED', {
        idempotencyKey: ensureMutationIdempotencyKey(completion),
      }),
    onSuccess: ({ data }, { id }) => afterPreOrderCompleted(id, readOrder(data)),
  });
}

export function useAddItemsToOrder() {
  return useMutation({
    ...always,
    mutationFn: (addition: Intent & { id: string; items: OrderLineItem[] }) =>
      orderAPI.addItemsToOrder(addition.id, addition.items, {
        idempotencyKey: ensureMutationIdempotencyKey(addition),
      }),
    onSuccess: afterItemsAdded,
  });
}
