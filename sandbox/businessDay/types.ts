import type { PersonRef } from '../accounts/types';
import type { StoredRecord } from '../core/store';

export interface Shift {
  _id: string;
  label: string;
  startedAt: string;
  endedAt: string | null;
}

/** A trading day that staff open and close by hand. Its totals are worked out from the orders at each read. */
export interface BusinessDay extends StoredRecord {
  /** The calendar date of its opening; it stays when the day runs past midnight. */
  businessDate: string;
  status: 'open' | 'closed';
  openedAt: string;
  openedBy: PersonRef | null;
  closedAt: string | null;
  notes: string;
  /** The last one is running while the day is open. */
  shifts: Shift[];
}
