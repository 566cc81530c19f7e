import type { StoredRecord } from '../core/store';

/** A push message to one device. */
export interface PushMessage extends StoredRecord {
  token: string;
  data: Record<string, string>;
  /** false: the device wasn't there; it gets the message when it comes. */
  isDelivered: boolean;
}
