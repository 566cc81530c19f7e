/*
 * Turns each write to an order into a mutation: orderAPI sends it, a function from replies takes
 * the order out of the response, and one from writes brings the cached lists in step. Status
 * changes go to changeOrderStatus alone. Payments, completed pre-orders and added items take an
 * idempotency key from their variables.
 */
import { useMutation } from '@tanstack/react-query';
import { ids } from '@/platform/ids';
import { capturePosEvent } from '@/platform/telemetry';
import { describeError, getHttpStatus } from '@/server/http';
import { type Collected, type OrderWriteOptions, orderAPI } from './api';
import { readCreatedOrder, readOrder } from './replies';
import { changeOrderStatus } from './statusChange';
import type { CreateOrderPayload, OrderLineItem } from './types';
import { afterItemsAdded, afterOrderCreated, afterOrderPaid, afterPreOrderCompleted } from './writes';

type Intent = Pick<OrderWriteOptions, 'idempotencyKey'>;

/**
 * A caller without a key gets one, written into the mutation's variables: if the same variables are sent again, the
 * server counts them once.
 */
function ensureMutationIdempotencyKey(intent: Intent): string {
  // The caller's own object is changed, so pass it on uncopied: a second send with it repeats the
  // key, while a fresh object without one gets a new key. An empty key is replaced too.
  intent.idempotencyKey ||= ids.uuid();
  return intent.idempotencyKey;
}

export function useCreateOrder() {
  return useMutation({
    mutationFn: (payload: CreateOrderPayload) => orderAPI.createOrder(payload),
    onSuccess: ({ data }, payload) => afterOrderCreated(payload, readCreatedOrder(data)),
    onError: (error, { clientOrderId }) => {
      if (!clientOrderId) return;
      const status = getHttpStatus(error);
      const failure = { clientOrderId, phase: 'create', status };
      // Refused input is a warning; every other failure, also one without a status, is an error
      // and carries its message.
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

export function useUpdateOrderStatus() {
  // No onSuccess here: changeOrderStatus shows the change before the reply and takes it back when
  // the server refuses.
  return useMutation({ mutationFn: changeOrderStatus });
}

interface Payment extends Intent {
  id: string;
  paymentMethod: string;
  tableId?: string;
  collected?: Collected;
}

export function useMarkPaid() {
  return useMutation({
    mutationFn: (payment: Payment) =>
      orderAPI.markOrderAsPaid(payment.id, payment.paymentMethod, {
        idempotencyKey: ensureMutationIdempotencyKey(payment),
        collected: payment.collected,
      }),
    // The ids come from the variables, because a reply may hold no order.
    onSuccess: ({ data }, { id, tableId }) => afterOrderPaid(id, tableId, readOrder(data)),
  });
}

export function useCompletePreOrder() {
  return useMutation({
    mutationFn: (completion: Intent & { id: string }) =>
      orderAPI.updatePreOrderStatus(completion.id, 'COMPLETED', {
        idempotencyKey: ensureMutationIdempotencyKey(completion),
      }),
    onSuccess: ({ data }, { id }) => afterPreOrderCompleted(id, readOrder(data)),
  });
}

export function useAddItemsToOrder() {
  return useMutation({
    mutationFn: (addition: Intent & { id: string; items: OrderLineItem[] }) =>
      orderAPI.addItemsToOrder(addition.id, addition.items, {
        idempotencyKey: ensureMutationIdempotencyKey(addition),
      }),
    onSuccess: ({ data }) => afterItemsAdded(readOrder(data)),
  });
}
