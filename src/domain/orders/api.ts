import type { AxiosRequestConfig } from 'axios';
import { apiClient } from '@/server/http/client';
import { idempotencyHeadersForKey } from '@/server/http/idempotency';
import { apiPath } from '@/server/http/path';
import { onServerClock } from '@/server/session/serverClock';
import type { CreateOrderPayload, OrderLineItem } from './types';

type Fields = Record<string, unknown>;

const CREATION_TIMEOUT_MS = 20_000;

export interface OrderWriteOptions {
  /** The same for every attempt at one write: the server counts it once. */
  idempotencyKey?: string | null;
  /** Without a network the write fails instead of waiting on the device. */
  skipOfflineQueue?: boolean;
  /** Whoever sends the write repeats it until the server has answered. */
  isRepeated?: boolean;
}

/** The money that staff have taken. */
export interface Collected {
  /** The order, as staff know it: "#A003 · Kabir". */
  from: string;
  amount: number;
}

export interface OrderStatusOptions extends OrderWriteOptions {
  /** Also accepts what the guest wants to add. */
  acceptGuestQrAddOns?: boolean;
  /** Shown to the guest. */
  qrRejectionReason?: string | null;
}

export const asWrite = (
  { idempotencyKey, skipOfflineQueue, isRepeated }: OrderWriteOptions,
  timeout?: number,
) => ({
  timeout,
  headers: idempotencyHeadersForKey(idempotencyKey),
  __skipOfflineQueue: skipOfflineQueue,
  __isRepeated: isRepeated,
});

/** Orders are dated by the server's clock: a tablet that is half an hour slow would hide them from the kitchen's board. */
const dated = <Sent extends { createdAt?: number }>(sent: Sent): Sent =>
  sent.createdAt === undefined ? sent : { ...sent, createdAt: onServerClock(sent.createdAt) };

/**
 * Creates an order, or gives up after 20 s, a wait for a new token included. The server may have the order even so: ask
 * for it by its client order id, or send the same payload again. It never waits in the HTTP client's offline queue,
 * since counter sales and table orders have queues of their own.
 */
async function createOrder(payload: CreateOrderPayload) {
  const cancellation = new AbortController();
  const timer = setTimeout(() => cancellation.abort(), CREATION_TIMEOUT_MS);
  try {
    return await apiClient.post('/orders', dated(payload), {
      headers: idempotencyHeadersForKey(payload.clientOrderId),
      signal: cancellation.signal,
      __skipOfflineQueue: true,
      __isRepeated: true,
    });
  } finally {
    clearTimeout(timer);
  }
}

export const orderAPI = {
  getOrders: (params?: Fields) => apiClient.get('/orders', { params }),
  getOrdersList: (params?: Fields) => apiClient.get('/orders/list', { params }),
  getOrdersTab: (params?: Fields) => apiClient.get('/orders/list/tab', { params }),
  getOrdersTabCategory: (category: string, params?: Fields) =>
    apiClient.get(apiPath`/orders/list/tab/${category}`, { params }),
  getOrdersSummary: (params?: Fields) => apiClient.get('/orders/summary', { params }),
  lookupCustomerByPhone: (phone: string) =>
    apiClient.get('/orders/customer-lookup', { params: { phone }, timeout: 8_000 }),
  getOrdersByTable: (tableId: string, params?: Fields, options?: AxiosRequestConfig) =>
    apiClient.get(apiPath`/orders/table/${tableId}`, { params, timeout: 5_000, ...options }),
  resolveOrderByClientId: (clientOrderId: string) =>
    apiClient.get(apiPath`/orders/client/${clientOrderId.trim()}`, { timeout: 5_000, __goesAtOnce: true }),
  getOrder: (id: string, options?: AxiosRequestConfig) =>
    apiClient.get(apiPath`/orders/${id}`, { timeout: 5_000, ...options }),

  createOrder,
  addItemsToOrder: (
    id: string,
    items: OrderLineItem[],
    {
      createdAt,
      kotPrinted,
      kotPrinter,
      customerNotes,
      ...options
    }: OrderWriteOptions &
      Pick<CreateOrderPayload, 'createdAt' | 'kotPrinted' | 'kotPrinter' | 'customerNotes'> = {},
  ) =>
    apiClient.post(
      apiPath`/orders/${id}/add-items`,
      dated({ items, createdAt, kotPrinted, kotPrinter, customerNotes }),
      asWrite(options, 10_000),
    ),
  markOrderAsPaid: (
    id: string,
    paymentMethod: string,
    {
      collected,
      paidAtMs = Date.now(),
      ...options
    }: OrderWriteOptions & { collected?: Collected; paidAtMs?: number } = {},
  ) => {
    const clientPaymentId = options.idempotencyKey || undefined;
    return apiClient.put(
      apiPath`/orders/${id}/mark-paid`,
      { paymentMethod, clientPaymentId, paidAt: onServerClock(paidAtMs) },
      { ...asWrite(options, 10_000), __collected: collected },
    );
  },
  updateOrderStatus: (id: string, status: string, options: OrderStatusOptions = {}) =>
    apiClient.put(
      apiPath`/orders/${id}/status`,
      {
        status,
        idempotencyKey: options.idempotencyKey || undefined,
        acceptGuestQrAddOns: options.acceptGuestQrAddOns === true || undefined,
        qrRejectionReason: options.qrRejectionReason?.trim() || undefined,
      },
      asWrite(options, 10_000),
    ),
  updatePreOrderStatus: (id: string, preOrderStatus: string, options: OrderWriteOptions = {}) =>
    apiClient.put(apiPath`/orders/${id}/preorder-status`, { preOrderStatus }, asWrite(options)),

  // An answer to a guest is worth nothing later, when the guest has gone: without a network these fail. Their keys tell the
  // server that an answer sent again, since the reply got lost, is the same one.
  acceptOrderRequest: (id: string, requestId: string) =>
    apiClient.post(
      apiPath`/orders/${id}/requests/${requestId}/accept`,
      {},
      asWrite({ idempotencyKey: `accept-${requestId}`, skipOfflineQueue: true }, 15_000),
    ),
  rejectOrderRequest: (id: string, requestId: string, reason = '') =>
    apiClient.post(
      apiPath`/orders/${id}/requests/${requestId}/reject`,
      { reason },
      asWrite({ idempotencyKey: `reject-${requestId}`, skipOfflineQueue: true }, 12_000),
    ),
  getOrderMessages: (id: string) => apiClient.get(apiPath`/orders/${id}/messages`),
  sendOrderMessage: (id: string, message: string, idempotencyKey?: string) =>
    apiClient.post(
      apiPath`/orders/${id}/messages`,
      { message },
      asWrite({ idempotencyKey, skipOfflineQueue: true }),
    ),

  getOnlineOrderingDashboard: (options?: AxiosRequestConfig) =>
    apiClient.get('/online-ordering/dashboard', options),
  /** Without a network, a change of how orders are accepted fails: nobody expects it to happen hours later. */
  patchOnlineOrderingSettings: (body: Fields) =>
    apiClient.patch('/online-ordering/settings', body, { __skipOfflineQueue: 'autoConfirmOrders' in body }),
  /** The codes in use stop working. Without a network it fails, or that would happen hours later, when nobody expects it. */
  regenerateOnlineOrderingQr: () =>
    apiClient.post('/online-ordering/regenerate', undefined, { __skipOfflineQueue: true }),
  getDeliverySettings: (options?: AxiosRequestConfig) =>
    apiClient.get('/restaurant/online-ordering', options),
  saveDeliverySettings: (body: Fields, key?: string, seen?: object) =>
    apiClient.put('/restaurant/online-ordering', body, {
      headers: idempotencyHeadersForKey(key),
      __seen: seen,
    }),
};
