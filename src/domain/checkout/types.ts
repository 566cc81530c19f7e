import type { OrderBilling } from '@/domain/billing/orderBilling';
import type { CartTable, CheckoutCustomer } from '@/domain/cart/types';
import type { Collected } from '@/domain/orders/api';
import type { PaymentMethod } from '@/domain/orders/rules/payment';
import type { CartLine, CreateOrderPayload } from '@/domain/orders/types';
import type { WhatsAppDeliveryMode } from '@/domain/receipts/types';
import type { PaperDetail } from '@/paper/types';
import type { AccountStamp } from '@/server/session/accountStamp';

export type CheckoutPaymentMethod = PaymentMethod | 'pay_later';

/** What staff chose on the checkout sheet, as it stood when the button was tapped. */
export interface SaleChoices {
  paymentMethod: CheckoutPaymentMethod;
  printBill: boolean;
  printKot: boolean;
  /** On WhatsApp. */
  sendReceipt: boolean;
  deliveryMode: WhatsAppDeliveryMode;
}

export type SalePaper = 'Bill' | 'KOT';

/**
 * What a sale needs for printing and for the messages to staff; kept until both are done. It is read from the cart once, at
 * the tap, together with the record for the server. Only `printed` changes afterwards.
 */
export interface UnfinishedSale {
  /** The client order id. */
  id: string;
  /** When it was made, in milliseconds. */
  timestamp: number;
  account: AccountStamp | null;
  orderType: 'counter' | 'takeaway' | 'pre-order';
  lines: readonly CartLine[];
  billing: OrderBilling;
  customer: CheckoutCustomer | null;
  orderNotes: string;
  /** Where staff bring the dishes; earlier versions didn't keep it. */
  selectedTable?: CartTable | null;
  /** Of a pre-order; earlier versions didn't keep them. */
  scheduledAtIso?: string | null;
  fulfillmentNotes?: string;
  destination?: readonly PaperDetail[];
  choices: SaleChoices;
  /** The held order that it was resumed from. */
  holdId: string | null;
  /** Known to be on paper. */
  printed: readonly SalePaper[];
}

/** Money that a guest paid later, while the sale still waited on the device. */
export interface SalePayment {
  /** Under which the server counts it once. */
  key: string;
  paymentMethod: PaymentMethod;
  collected: Collected;
  /** Earlier versions didn't keep it. */
  paidAtMs?: number;
  /** Who took it. */
  account: AccountStamp | null;
}

/** A counter sale that the server doesn't have yet. */
export interface OfflineOrderEntry {
  /** The sale's client order id, under which the server counts it once. */
  id: string;
  /** When the sale was queued, in milliseconds. */
  timestamp: number;
  payload: CreateOrderPayload;
  /** Failed replays. */
  retries: number;
  lastError: string | null;
  /** "failed": the server refused the sale. It is sent again only where that can help: see `isWorthAnotherTry`. */
  status: 'pending' | 'failed';
  /** Who made the sale: it is sent only to this account's restaurant. */
  account?: AccountStamp | null;
  /** The amounts on its bill; earlier versions didn't keep them. */
  billing?: OrderBilling;
  /** The payload stays as it was at the tap: the server may have it already. */
  payment?: SalePayment;
}
