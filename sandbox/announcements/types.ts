import type { StoredRecord } from '../core/store';

/** How often devices told of the same thing. */
export interface EventCount extends StoredRecord {
  /** The announcement's id, or "update" for the app's own updates. */
  subject: string;
  event: string;
  count: number;
}
