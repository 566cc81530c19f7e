import type { TicketNames } from '@/domain/orders/rules/ticketNames';
import type { CartLine, CreateOrderPayload, PaymentMethod, QrOrderSegment } from '@/domain/orders/types';

/** What a table shows: its running order. */
export interface TableOrderRow {
  /** Typed, not sent. They never leave the device by themselves. */
  items: CartLine[];
  /** On the server's order, or waiting for it. */
  sentItems: CartLine[];
  /** The server's id; "local:" and the key of the write that creates the order; null while nothing was sent. */
  orderId: string | null;
  customerName: string;
  customerPhone: string;
  customerNotes: string;
  /** Of the order. Earlier versions didn't keep them. */
  ticketNames?: TicketNames;
  qrOrderSegments?: QrOrderSegment[];
  /** The bill is out: no more typing. */
  billGenerated: boolean;
}

/** What the kitchen gets on paper of the lines that were sent. */
export interface TableTicket {
  /** That of the write. */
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
  /** Whoever was signed in: another one may have the right. */
  userId: string;
  /** It ends by itself: another order is at the table, or the day is closed. */
  isPassing: boolean;
}

export type CustomerInfo = Pick<TableOrderRow, 'customerName' | 'customerPhone' | 'customerNotes'>;

/** What staff did at a table and the server has not confirmed yet. */
export type DineInWrite = {
  /** Made at the tap and the same on every attempt: whatever gets lost, the server counts the write once. */
  key: string;
  tableId: string;
  /** As in the row that it came from. */
  orderId: string;
  refusal?: WriteRefusal;
} & (
  | { kind: 'lines'; body: CreateOrderPayload }
  /** `amount` is what was collected, in rupees. */
  | { kind: 'pay'; paymentMethod: PaymentMethod; amount: number }
  | { kind: 'free' }
);

export interface DineInState {
  activeTableId: string | null;
  /** Counts what the user does with tables, so that a late answer is known to be late. */
  taps: number;
  /** '' without an active table. */
  activeTableName: string;
  /** By table id. */
  tableOrders: Record<string, TableOrderRow>;
  /** The outbox, oldest first. Only `dineInOutbox` sends it. */
  writes: readonly DineInWrite[];
  /** Not known to be on paper. */
  tickets: readonly TableTicket[];
  /** Orders that were closed here, with the time in milliseconds: the server's lists may name them for a while. */
  releasedOrders: Readonly<Record<string, number>>;
  /**
   * By order id, the `updatedAt` of the newest copy that was used: an older one that comes late is not. Of the orders that
   * changed last.
   */
  newestCopies: Readonly<Record<string, string>>;
  /** By order id, what staff typed about its guests, also nothing: no copy of the order changes it. */
  typedInfo: Readonly<Record<string, Partial<CustomerInfo>>>;
}
