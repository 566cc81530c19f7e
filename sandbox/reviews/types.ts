import type { StoredRecord } from '../core/store';

export interface Review extends StoredRecord {
  rating: number;
  status: 'NEW' | 'OPEN' | 'RESOLVED';
  reviewText: string;
  tags: string[];
  source: 'RESTAURANT_QR' | 'BILL_QR';
  orderId: string | null;
  order: { orderNumber: string } | null;
  table: { tableNumber: string } | null;
  /** The guest went on to the restaurant's public page. */
  googleRedirected: boolean;
  /** What staff wrote when they dealt with it. */
  note: string;
}
