import type { PersonRef } from '../accounts/types';
import type { StoredRecord } from '../core/store';

export type OrderStatus =
  'pending' | 'confirmed' | 'preparing' | 'ready' | 'served' | 'completed' | 'cancelled';
export type OrderType = 'dine-in' | 'counter' | 'takeaway' | 'pre-order' | 'delivery';
/** "online": paid to the ordering site before the restaurant saw the order. */
export type PaymentMethod = 'cash' | 'upi' | 'card' | 'online';
export type FulfillmentStage = 'accepted' | 'cooking' | 'packed' | 'cancelled';
type PreOrderStatus = 'PAYMENT_PENDING' | 'SCHEDULED' | 'COMPLETED' | 'CANCELLED';
export type CookingStatus = 'pending' | 'preparing' | 'ready';

export interface OrderTableRef {
  _id: string;
  tableNumber: string;
  name: string;
}

export interface OrderLine {
  _id: string;
  /** A line typed by hand carries an id beginning "custom-". */
  menuItem: { _id: string; name: string; nameRoman?: string; price: number };
  quantity: number;
  price: number;
  notes: string;
  status: CookingStatus;
  snapshotName: string;
  customName?: string;
  kitchenStation: string;
  kitchenId?: string;
  kitchenName?: string;
  awaitingGuestQrAddonAccept?: boolean;
}

export interface QrOrderSegment {
  kind: 'initial' | 'addon';
  version: number;
  extensionNo: number;
  items: OrderLine[];
  createdAt: string;
  pendingAccept: boolean;
  customerName: string;
  /** Why staff refused this add-on; the order itself goes on. */
  rejectionReason?: string;
}

export interface RequestedChange {
  name: string;
  previousQuantity: number;
  requestedQuantity: number;
  delta: number;
}

export interface CustomerRequest {
  requestId: string;
  type: 'modify' | 'cancel';
  status: 'pending';
  requestedAt: string;
  addedItems: RequestedChange[];
  removedItems: RequestedChange[];
  quantityChanges: RequestedChange[];
}

export interface OrderMessage {
  _id: string;
  sender: 'customer' | 'owner' | 'staff';
  message: string;
  createdAt: string;
}

export interface Payment {
  clientPaymentId: string | null;
  method: PaymentMethod | null;
  amount: number;
  at: string;
  by: PersonRef | null;
  /** A paid guest order was refused: the money has to go back. */
  refundDue?: boolean;
}

/** An order as it is stored. `orderView` makes the record that clients see. */
export interface Order extends StoredRecord {
  clientOrderId: string | null;
  orderNumber: string;
  tokenNumber: string | null;
  kotNumber: string;
  billNumber: string | null;
  billPrintToken?: string;
  version: number;
  businessDayId: string | null;
  businessDate: string;

  status: OrderStatus;
  fulfillmentStage?: FulfillmentStage;
  preOrderStatus?: PreOrderStatus;
  paymentStatus: 'pending' | 'paid';
  paymentMethod: PaymentMethod | null;
  orderPriority: string;

  orderType: OrderType;
  orderSource?: 'table_qr' | 'global_qr' | 'pre_order';
  /** null: placed by a guest. */
  createdBy: PersonRef | null;

  customerTableQrOrder: boolean;
  onlineOrder: boolean;
  globalQrOrder: boolean;
  sendToKitchen: boolean;
  guestQrAddOnPending: boolean;
  nameOnlyDineIn: boolean;
  tableQrAcceptanceDeadlineAt: string | null;
  qrRejectionReason: string | null;

  customerName: string;
  customerPhone: string;
  customerEmail: string;
  customerNotes: string;
  deliveryAddress: string;
  deliveryLandmark: string;
  deliveryPincode: string;

  scheduledAt: string | null;
  manualPreOrder: boolean;
  preOrderSource?: string;
  preOrderFulfillmentType?: string;
  guestCount: number | null;
  vehicleNumber: string;
  fulfillmentNotes: string;

  table: OrderTableRef | null;

  subtotal: number;
  discountAmount: number;
  /** Part of the total, not of the subtotal. */
  deliveryCharge: number;
  taxAmount: number;
  cgstAmount: number;
  sgstAmount: number;
  igstAmount: number;
  totalAmount: number;
  gstEnabled: boolean;
  receiptType: 'tax_invoice' | 'customer_receipt';

  items: OrderLine[];
  qrOrderSegments: QrOrderSegment[];
  lastPrintedItems: OrderLine[];
  pendingCustomerRequest: CustomerRequest | null;

  /** Kept by the server; never part of the order record that clients see. */
  payment: Payment | null;
  messages: OrderMessage[];
  /** The ids of lines that the boards leave out: for ever, or as soon as they are paid. */
  offBoard: Record<string, 'forGood' | 'oncePaid'>;
  /** false: the device that made the order keeps no stock. */
  deductsStock: boolean;
  /**
   * For tests of a slow server: the bill number only shows from this read of the order on, or at once with 0. `reads`
   * counts them.
   */
  billNumberFromRead: number;
  reads: number;
}
