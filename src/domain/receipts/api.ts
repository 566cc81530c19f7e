import { apiClient } from '@/server/http/client';
import { idempotencyHeadersForKey } from '@/server/http/idempotency';
import { apiPath } from '@/server/http/path';
import type { WhatsAppDeliveryMode } from './types';

export interface WhatsAppReceiptJobBody {
  /** The same in all requests of one send: the server counts them once. */
  clientDeliveryId: string;
  customerPhone: string;
  deliveryMode: WhatsAppDeliveryMode;
  clientOrderId?: string;
  orderId?: string;
  customerName?: string;
  invoiceNumber?: string;
  orderNumber?: string;
  amountPaid?: number;
  amountDue?: number;
  /** In words. */
  dueAt?: string;
  paymentMode?: string;
  reviewUrl?: string;
}

/** What a device keeps of them stands in its POS settings. */
export interface WhatsAppReceiptSettings {
  /** Receipts are offered at all. */
  enabled: boolean;
  /** They are on unless staff turn them off. */
  defaultOn: boolean;
  requireConfirmation: boolean;
  deliveryMode: WhatsAppDeliveryMode;
}

export const whatsAppSettingsPath = '/receipt-delivery/whatsapp/settings';

export const receiptDeliveryAPI = {
  /** Without a network it waits on the device, and the receipt goes out later. */
  createJob: (body: WhatsAppReceiptJobBody) =>
    apiClient.post(
      body.orderId
        ? apiPath`/orders/${body.orderId}/receipt-delivery/whatsapp`
        : '/receipt-delivery/whatsapp',
      body,
      { headers: idempotencyHeadersForKey(body.clientDeliveryId) },
    ),
  deviceOpened: (jobId: string) =>
    apiClient.post(apiPath`/receipt-delivery/whatsapp/${jobId}/device-opened`, {}),
  getEntitlements: () => apiClient.get('/receipt-delivery/whatsapp/entitlements'),
  updateSettings: (change: Partial<WhatsAppReceiptSettings>, key?: string) =>
    apiClient.put(whatsAppSettingsPath, change, { timeout: 8_000, headers: idempotencyHeadersForKey(key) }),
};
