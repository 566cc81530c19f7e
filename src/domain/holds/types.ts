import type { CartOrderType, CartTable, CheckoutCustomer, PreOrderContext } from '@/domain/cart/types';
import type { CartLine } from '@/domain/orders/types';

/** An order that was put aside: a pre-order draft when its type is "pre-order". Note, discount and tax choice are not kept. */
export interface HoldOrder extends PreOrderContext {
  id: string;
  name: string;
  items: CartLine[];
  /** Of the lines, before discount and tax. */
  totalAmount: number;
  /** Milliseconds, as all times here. */
  createdAt: number;
  updatedAt: number;
  status: 'active' | 'discarded';
  orderType: CartOrderType;
  selectedTable: CartTable | null;
  customer: CheckoutCustomer | null;
  tableId?: string;
  /** See `idEnd` of `Cart`. */
  idEnd?: string | null;
}

/** What is put aside; all but the lines has a default. */
export type NewHold = Pick<HoldOrder, 'items'> &
  Partial<
    Omit<HoldOrder, 'id' | 'items' | 'totalAmount' | 'createdAt' | 'updatedAt' | 'status' | 'tableId'> & {
      tableId: string | null;
    }
  >;
