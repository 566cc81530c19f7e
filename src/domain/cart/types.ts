import type { CartLine, OrderType, PreOrderFulfillmentDetails } from '@/domain/orders/types';

/** "dine-in": the billing screen works on a table, and the cart keeps its own lines meanwhile. */
export type CartOrderType = Exclude<OrderType, 'delivery'>;

export type PreOrderFulfillmentType =
  'pickup' | 'delivery' | 'dine_in_reservation' | 'phone_order' | 'walk_in_advance';

/** An empty name or phone is absent. */
export interface CheckoutCustomer {
  name?: string;
  phone?: string;
  email?: string;
}

/** A table to which a counter order was moved: as it was typed, not one of the server's tables. */
export interface CartTable {
  name: string;
  tableNumber?: string;
}

/** When and how a pre-order is fulfilled. */
export interface PreOrderContext {
  scheduledAtIso: string | null;
  preOrderFulfillmentType: PreOrderFulfillmentType | null;
  /** Fields of a type that isn't chosen any more stay. */
  preOrderFulfillmentDetails: PreOrderFulfillmentDetails;
  preOrderSetupComplete: boolean;
}

/** What a held order gives back to the cart. */
export interface HoldSnapshot extends PreOrderContext {
  items: CartLine[];
  orderType: CartOrderType;
  selectedTable: CartTable | null;
  customer: CheckoutCustomer | null;
  /** See `orderNotes` of `Cart`. Only a pre-order keeps its note. */
  orderNotes?: string;
  /** Of the lines, before discount and tax. */
  totalAmount: number;
  /** See `idEnd` of `Cart`. */
  idEnd?: string | null;
}
