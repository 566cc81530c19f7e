import type { MenuItem } from '@/domain/menu/types';
import type { PaymentMethod } from './rules/payment';

export type OrderType = 'dine-in' | 'counter' | 'takeaway' | 'pre-order' | 'delivery';

/** true/false, 1/0 or "true"/"false", depending on the route. The rules of `domain/orders/rules` know how to read it. */
export type ServerFlag = boolean | number | string | null;

/** A line of an order as the server sends it. */
export interface PosOrderItem {
  _id?: string;
  /** Some replies carry only the dish's id. What tickets print of a dish, `KotLine` and `withSmallItem` have to keep, too. */
  menuItem?: Pick<MenuItem, '_id' | 'id' | 'name' | 'nameRoman' | 'nameHi' | 'price'> | string | null;
  menuItemId?: string;
  quantity?: number;
  qty?: number;
  price?: number;
  notes?: string;
  name?: string;
  nameRoman?: string;
  /** The dish's name when it was ordered, with the size in brackets. */
  snapshotName?: string;
  /** The name of a line typed by hand. */
  customName?: string;
  status?: string;
  kitchenStation?: string;
  kitchenId?: string;
  kitchenName?: string;
  /** A guest's addition that staff have not accepted yet: it costs nothing so far. */
  awaitingGuestQrAddonAccept?: boolean;
}

/** What a guest sent in one go. */
export interface QrOrderSegment {
  /** "initial" for the guest's first order; anything else is an addition to it. */
  kind?: string;
  version?: number;
  extensionNo?: number;
  items?: PosOrderItem[];
  createdAt?: string;
  pendingAccept?: boolean;
  customerName?: string;
}

export interface OrderTableRef {
  _id?: string;
  id?: string;
  tableNumber?: string | number;
  name?: string;
}

/** A guest's wish to change or cancel an order, as the server sends it. */
export interface OrderChangeRequestRecord {
  _id?: string;
  requestId?: string;
  type?: string;
  status?: string;
  requestedAt?: string;
  createdAt?: string;
  addedItems?: unknown;
  removedItems?: unknown;
  quantityChanges?: unknown;
}

/**
 * An order as the server sends it. What it is (paid, waiting for staff, from a guest) is never read from one field: ask
 * the rules of `domain/orders/rules`.
 */
export interface PosOrder {
  _id?: string;
  id?: string;
  /** The id that the device gave the order before the server knew it. */
  clientOrderId?: string | null;
  orderNumber?: string | number;
  tokenNumber?: string | number | null;
  kotNumber?: string;
  billNumber?: string | null;
  invoiceNumber?: string | null;
  displayInvoiceNumber?: string;
  billPrintToken?: string;
  version?: number;
  createdAt?: string;
  updatedAt?: string;
  businessDayId?: string | null;
  businessDate?: string;

  /**
   * "pending", "assigned", "confirmed", "preparing", "ready", "served", "completed" or "cancelled"; older servers also
   * send "canceled", "rejected" and "declined".
   */
  status?: string;
  /** "accepted", "cooking", "packed", "delivered", "picked_up" or "cancelled", for online orders. */
  fulfillmentStage?: string;
  preOrderStatus?: string;
  paymentStatus?: string;
  paymentMethod?: string | null;
  isPaid?: boolean;
  /** Of the payment that counts; null if the guest has paid online. Not every server sends it. */
  clientPaymentId?: string | null;

  /** An `OrderType`, "room-service", "drive-through" or "qr". */
  orderType?: string;
  orderSource?: string;
  /** Missing when a guest placed the order. */
  createdBy?: { _id?: string; name?: string } | string | null;

  customerTableQrOrder?: ServerFlag;
  onlineOrder?: ServerFlag;
  globalQrOrder?: ServerFlag;
  sendToKitchen?: ServerFlag;
  guestQrAddOnPending?: ServerFlag;
  activeQrOrder?: boolean;
  nameOnlyDineIn?: boolean;
  tableQrAcceptanceDeadlineAt?: string | null;
  qrRejectionReason?: string | null;

  customerName?: string;
  customerPhone?: string;
  customerEmail?: string;
  customerNotes?: string;
  deliveryAddress?: string;
  deliveryLandmark?: string;
  deliveryPincode?: string;

  scheduledAt?: string | null;
  scheduledAtIso?: string | null;
  manualPreOrder?: boolean;
  preOrderSource?: string;
  preOrderFulfillmentType?: string;
  guestCount?: number | null;
  vehicleNumber?: string;
  fulfillmentNotes?: string;

  /** Some replies carry only the table's id. */
  table?: OrderTableRef | string | null;
  tableId?: string | null;

  subtotal?: number;
  discountAmount?: number;
  /** `deliveryChargeOf` reads it. */
  deliveryCharge?: number;
  taxAmount?: number;
  cgstAmount?: number;
  sgstAmount?: number;
  igstAmount?: number;
  totalAmount?: number;
  gstEnabled?: boolean;
  receiptType?: string;

  items?: PosOrderItem[];
  qrOrderSegments?: QrOrderSegment[];
  /** Lines that are known to be on paper. */
  lastPrintedItems?: PosOrderItem[];
  pendingCustomerRequest?: OrderChangeRequestRecord | null;
  pendingOrderRequest?: OrderChangeRequestRecord | null;

  /** Only on the device: the server doesn't have the order yet. */
  syncPending?: boolean;
}

/** A line that a cart or a table's running order holds. */
export interface CartLine {
  /** Of a line with a size: the dish with the size in brackets behind its names ("Tea (Large)"). */
  menuItem: MenuItem;
  quantity: number;
  /** What one unit cost when it was added, the chosen size's price included. Missing: the menu item's price. */
  price?: number;
  notes: string;
  variantId?: string;
  variantName?: string;
}

/** An order line as the server takes it. */
export interface OrderLineItem {
  /** The dish's id, or "custom-" and a UUID for a line typed by hand. */
  menuItem: string;
  quantity: number;
  notes: string;
  source?: 'catalog';
  isCustom?: true;
  isCustomItem?: true;
  customName?: string;
  name?: string;
  snapshotName?: string;
  price?: number;
  snapshotPrice?: number;
  /** The same as `menuItem`, for dine-in orders. */
  menuItemId?: string;
}

/** A line of a kitchen ticket, its name in letters that the printer knows. */
export interface KotLine {
  menuItem: { name: string; nameHi?: string; price: number };
  quantity: number;
  price: number;
  notes: string;
}

/** What staff are asked for a pre-order besides customer and time. */
export interface PreOrderFulfillmentDetails {
  deliveryAddress?: string;
  deliveryLandmark?: string;
  deliveryPincode?: string;
  guestCount?: number;
  vehicleNumber?: string;
  fulfillmentNotes?: string;
}

/** The body of an order's creation. Optional fields are left out when they are empty. */
export interface CreateOrderPayload extends PreOrderFulfillmentDetails {
  /** Made on the device once for each sale: sent again with it, the sale counts once. */
  clientOrderId?: string;
  orderType: OrderType;
  tableId?: string;
  items: OrderLineItem[];
  /** null: paid later. */
  paymentMethod: PaymentMethod | null;
  paymentStatus: 'paid' | 'pending';
  totalAmount?: number;
  gstEnabled?: boolean;
  /** Milliseconds. */
  createdAt?: number;
  /** The kitchen has the ticket: when the order reaches the server much later, no cook is called for it. */
  kotPrinted?: true;
  /** Where the device that sends the order prints its ticket: a cook's device at the same printer doesn't print it too. */
  kotPrinter?: string;
  customerName?: string;
  customerPhone?: string;
  customerEmail?: string;
  customerNotes?: string;
  discountAmount?: number;
  skipStockDeduction: boolean;

  // Pre-orders:
  scheduledAt?: string;
  manualPreOrder?: true;
  preOrderSource?: 'pos_manual';
  preOrderFulfillmentType?: string;
}

/** The three tabs under which the server sorts the day's orders. */
export type OrderSourceKey = 'dine-in' | 'counter' | 'qr';

export interface OrdersTabBundle {
  hoursAgo: number;
  counts: Record<OrderSourceKey | 'total', number>;
  categories: Record<OrderSourceKey, { data: PosOrder[]; count: number }>;
}

export interface RequestedItemChange {
  name: string;
  previousQuantity?: number;
  requestedQuantity?: number;
  delta?: number;
}

/** A guest's change request that waits for staff. A list without entries is absent. */
export interface CustomerOrderRequest {
  requestId?: string;
  /** "modify" or "cancel". */
  type?: string;
  requestedAt?: string;
  addedItems?: RequestedItemChange[];
  removedItems?: RequestedItemChange[];
  quantityChanges?: RequestedItemChange[];
}
