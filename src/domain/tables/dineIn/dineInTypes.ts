import type { PaymentMethod } from '@/domain/orders/rules/payment';
import type { TicketNames } from '@/domain/orders/rules/ticketNames';
import type { CartLine, CreateOrderPayload, QrOrderSegment } from '@/domain/orders/types';

/** What a table shows: its running order. */
export interface TableOrderRow {
  /** Typed, but not sent: they stay on this device until staff send them. */
  items: CartLine[];
  /** Sent: they are in the server's order, or wait for the server. */
  sentItems: CartLine[];
  /** The server's id; "local:" and the key of the write that creates the order; null while nothing was sent. */
  orderId: string | null;
  customerName: string;
  customerPhone: string;
  customerNotes: string;
  /** What the kitchen has of notes: those that were sent, and those of other devices. */
  orderNotes: string;
  /** How the order is named on its tickets. Earlier versions didn't keep it. */
  ticketNames?: TicketNames;
  qrOrderSegments?: QrOrderSegment[];
  /** The bill is out: no more typing. */
  billGenerated: boolean;
}

/** What the kitchen gets on paper of the lines that were sent. */
export interface TableTicket {
  /** The key of the write that sends the lines. */
  key: string;
  tableName: string;
  lines: CartLine[];
  /** The server's id, or "local:…". */
  orderId: string;
  ticketNames?: TicketNames;
  customerName: string;
  customerNotes: string;
  sentAtMs: number;
}

/** What the server said when it refused a write that may still pass later. */
export interface WriteRefusal {
  reason: string;
  atMs: number;
  /** How often it refused. */
  times: number;
  /** Who was signed in. For another user the write is tried at once: he may have the right to it. */
  userId: string;
  /** The reason will pass by itself: another order is at the table, or the business day is closed. */
  isPassing: boolean;
}

export type CustomerInfo = Pick<TableOrderRow, 'customerName' | 'customerPhone' | 'customerNotes'>;

/** `orderNotes`: what the kitchen had when staff last changed the note. What is added later shows all the same. */
export type TypedInfo = Partial<CustomerInfo & Pick<TableOrderRow, 'orderNotes'>>;

/** What staff did at a table and the server has not confirmed yet. */
export type DineInWrite = {
  /** Made at the tap and the same on every attempt: whatever gets lost, the server counts the write once. */
  key: string;
  tableId: string;
  /** As `orderId` of `TableOrderRow`. */
  orderId: string;
  /** Only as stored: after a restart without internet the tables may be unknown. */
  tableNumber?: string;
  refusal?: WriteRefusal;
} & (
  | { kind: 'lines'; body: CreateOrderPayload }
  /** `amount` is what was collected, in rupees. Earlier versions didn't keep `paidAtMs`. */
  | { kind: 'pay'; paymentMethod: PaymentMethod; amount: number; paidAtMs?: number }
  | { kind: 'free' }
);

export interface DineInState {
  activeTableId: string | null;
  /** Counts what the user does with tables: an answer that comes after he has gone on is recognised by it. */
  taps: number;
  /** '' without an active table. */
  activeTableName: string;
  /** By table id. */
  tableOrders: Record<string, TableOrderRow>;
  /** By table id: when staff last typed dishes there. */
  typedAtMs: Readonly<Record<string, number>>;
  /** The outbox, oldest first. Only `dineInOutbox` sends it. */
  writes: readonly DineInWrite[];
  /** Tickets of which it isn't known that they came out. */
  tickets: readonly TableTicket[];
  /** Orders that were closed here, with the time in milliseconds: the server's lists may name them for a while. */
  releasedOrders: Readonly<Record<string, number>>;
  /**
   * By order id: `updatedAt` of the newest copy that this device has seen. An older copy that arrives later isn't used. Only
   * the orders that changed last are kept.
   */
  newestCopies: Readonly<Record<string, string>>;
  /** By order id: what staff typed about its guests, emptied fields too. No copy of the order replaces it. */
  typedInfo: Readonly<Record<string, TypedInfo>>;
  /**
   * By order id: the ids of the lines that a guest added and staff accepted here. They count in each copy of the order, though
   * the server may not know that yet.
   */
  acceptedAdditions: Readonly<Record<string, readonly string[]>>;
}
