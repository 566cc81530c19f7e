import type { Static } from '@sinclair/typebox';
import type { StoredRecord } from '../core/store';
import type { Entry } from './entries';

export interface Vendor extends StoredRecord {
  name: string;
  phone: string;
  address: string;
  gstin: string;
  /** Removed vendors are hidden from the list only. */
  isHidden: boolean;
}

export interface PurchaseLine {
  ingredient: { _id: string; name: string; name_en: string; unit: string };
  orderedQuantity: number;
  receivedQuantity: number;
  purchasePricePerUnit?: number;
}

export interface Purchase extends StoredRecord {
  status: 'draft' | 'sent' | 'partially_received' | 'received' | 'cancelled';
  /** A copy made when the order was created. */
  vendor: { _id: string; name: string; phone: string; gstin: string; address: string } | null;
  items: PurchaseLine[];
}

/** A vendor's bill, stored as it was sent. */
export interface PurchaseEntry extends StoredRecord, Static<typeof Entry> {}
