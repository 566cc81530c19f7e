import type { StoredRecord } from '../core/store';

/** What a device sends of a parked cart, its own id and times in milliseconds included. */
export interface HeldCart extends Record<string, unknown> {
  id: string;
  status: 'active' | 'discarded';
  updatedAt: number;
}

export interface Hold extends StoredRecord {
  cart: HeldCart;
  /** Deleted: the id is remembered, so that a late copy doesn't bring the hold back. */
  deletedAtMs: number | null;
}
