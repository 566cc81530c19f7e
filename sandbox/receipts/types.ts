import type { StoredRecord } from '../core/store';

export type DeliveryMode = 'device_share' | 'cloud_api';

/** One receipt for one customer by WhatsApp. */
export interface ReceiptDelivery extends StoredRecord {
  /** Made by the device for each send. */
  clientDeliveryId: string;
  /** The sale; one that was made offline is known by its second name only. */
  orderId: string | null;
  clientOrderId: string | null;
  customerPhone: string;
  deliveryMode: DeliveryMode;
  /** What the device wanted; without the right to it the receipt leaves from the device instead. */
  wantedMode: DeliveryMode;
  state: 'recorded' | 'opened' | 'sent';
}
