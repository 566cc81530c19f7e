import type { StoredRecord } from '../core/store';
import { isOpen } from './rules';
import type { Order } from './types';

/** An order without anything that makes it a particular one. */
export const blankOrder = (): Omit<Order, keyof StoredRecord> => ({
  clientOrderId: null,
  orderNumber: '',
  tokenNumber: null,
  kotNumber: '',
  billNumber: null,
  version: 1,
  businessDayId: null,
  businessDate: '',

  status: 'confirmed',
  paymentStatus: 'pending',
  paymentMethod: null,
  orderPriority: 'NORMAL',
  orderType: 'counter',

  createdBy: null,
  customerTableQrOrder: false,
  onlineOrder: false,
  globalQrOrder: false,
  sendToKitchen: true,
  guestQrAddOnPending: false,
  nameOnlyDineIn: false,
  tableQrAcceptanceDeadlineAt: null,
  qrRejectionReason: null,

  customerName: '',
  customerPhone: '',
  customerEmail: '',
  customerNotes: '',
  deliveryAddress: '',
  deliveryLandmark: '',
  deliveryPincode: '',

  scheduledAt: null,
  manualPreOrder: false,
  guestCount: null,
  vehicleNumber: '',
  fulfillmentNotes: '',

  table: null,

  subtotal: 0,
  discountAmount: 0,
  deliveryCharge: 0,
  taxAmount: 0,
  cgstAmount: 0,
  sgstAmount: 0,
  igstAmount: 0,
  totalAmount: 0,
  gstEnabled: false,
  receiptType: 'customer_receipt',

  items: [],
  qrOrderSegments: [],
  lastPrintedItems: [],
  pendingCustomerRequest: null,

  payment: null,
  messages: [],
  offBoard: {},
  deductsStock: true,
  billNumberFromRead: 0,
  reads: 0,
});

export function orderView(order: Order) {
  const { restaurantId, payment, messages, offBoard, deductsStock, billNumberFromRead, reads, ...record } =
    order;
  const billNumber = reads >= billNumberFromRead ? record.billNumber : null;
  return {
    ...record,
    billNumber,
    invoiceNumber: billNumber,
    isPaid: record.paymentStatus === 'paid',
    clientPaymentId: payment?.clientPaymentId ?? null,
    activeQrOrder: isOpen(order) && (order.customerTableQrOrder || order.globalQrOrder),
  };
}
