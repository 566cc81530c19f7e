import type { StoredRecord } from '../core/store';
import type { OrderLine } from '../orders/types';

export type KotType = 'NEW' | 'ADD' | 'CANCEL';

export interface PrintJob extends StoredRecord {
  orderId: string;
  orderNumber: string;
  kotType: KotType;
  /** One job per key, ever. */
  dispatchKey: string;
  version: number;
  extensionNo: number;
  tableName: string;
  customerName: string;
  /** The printer on which the device that sent the lines prints them itself. */
  kotPrinter?: string;
  /** It had done so when it sent them. */
  kotPrinted?: boolean;
  /** The lines that caused the ticket. What an add-on ticket holds is worked out when it is read. */
  ownItems: OrderLine[];
  retryCount: number;
  failureReason: string | null;
  /** "PROCESSING" isn't stored: it follows from the claims. "CLOSED" never needs to be printed any more. */
  state: 'PENDING' | 'FAILED' | 'PRINTED' | 'CLOSED';
  /** Who has accepted the lines. This user's devices print without alerting a second time. */
  actorUserId: string | null;
  /** How often the ticket was announced again because nobody had printed it. */
  repeatsSent: number;
}

/** A kitchen ticket that is out, as the device that printed it tells the others. */
export interface PrintedTicket extends StoredRecord {
  orderKey: string;
  ticketKey: string;
  /** Whose part it is, of a ticket that was divided among kitchens; earlier versions don't tell it. */
  kitchen?: string;
  dishes: Record<string, number>;
  isCancelled: boolean;
  printedAt: number;
  /** '' for one that is built into the device; earlier versions don't tell it. */
  printer?: string;
  /** Earlier versions don't tell it. */
  isMarked?: boolean;
}

/** A device's hold on a dispatch key, which its id names. Any text may be claimed, also before its job exists. */
export interface PrintClaim extends StoredRecord {
  deviceId: string;
  /** null: printed, the key stays with this device for good. */
  expiresAt: string | null;
  /** What the ticket held when the device got it; missing when there was no ticket yet. */
  lines?: OrderLine[];
}
