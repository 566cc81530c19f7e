/** "device_share": WhatsApp opens on the device and staff tap Send. "cloud_api": the server sends by itself. */
export type WhatsAppDeliveryMode = 'device_share' | 'cloud_api';

export const readDeliveryMode = (value: unknown): WhatsAppDeliveryMode =>
  value === 'cloud_api' ? 'cloud_api' : 'device_share';

export interface WhatsAppReceiptInput {
  /** As typed. */
  customerPhone: string;
  customerName?: string;
  restaurantName?: string;
  /** The restaurant's, for questions. */
  supportPhone?: string;
  /** The server's order, when it has it. */
  orderId?: string | null;
  clientOrderId?: string;
  invoiceNumber?: string | null;
  orderNumber?: string | null;
  amountPaid?: number;
  /** What is still to be paid: the receipt then says so, and `amountPaid` is 0. */
  amountDue?: number;
  /** Day and time of a pre-order, as the guest reads them. */
  dueAt?: string;
  /** Null: paid later. */
  paymentMode?: string | null;
  reviewUrl?: string;
  deliveryMode?: WhatsAppDeliveryMode;
  /** False: this device doesn't open WhatsApp. */
  openDeviceShare?: boolean;
}

export interface WhatsAppReceiptResult {
  /** False: the number is none, or something unforeseen went wrong. */
  ok: boolean;
  /** WhatsApp was opened on the device. */
  opened?: boolean;
  /** How the receipt went out in the end. */
  mode?: WhatsAppDeliveryMode;
}
