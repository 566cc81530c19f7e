import type { HoldSnapshot } from '@/domain/cart/types';

/**
 * An order that was put aside: a pre-order draft when its type is "pre-order". Discount and tax choice are not kept, and the
 * note only with a pre-order.
 */
export interface HoldOrder extends HoldSnapshot {
  id: string;
  name: string;
  /** Milliseconds, as all times here. */
  createdAt: number;
  updatedAt: number;
  status: 'active' | 'discarded';
  tableId?: string;
}

/** What is put aside; all but the lines has a default. */
export type NewHold = Pick<HoldOrder, 'items'> &
  Partial<Omit<HoldOrder, 'id' | 'totalAmount' | 'createdAt' | 'updatedAt' | 'status'>>;
