import type { ReplayHeaders } from '@/server/http/requestIds';
import type { AccountStamp } from '@/server/session/accountStamp';
import type { UnknownRecord } from '@/utils/serverValues';

/** A write that waits for the network. */
export interface OfflineMutation {
  id: string;
  /** What was meant: an account has at most one entry for each key. */
  dedupeKey: string;
  url: string;
  method: string;
  data?: unknown;
  enqueuedAt: number;
  /** Failed replays. */
  retries: number;
  lastError: string | null;
  replayHeaders?: ReplayHeaders;
  /** Who made the write: it is sent only to this account's restaurant. Missing in entries of earlier versions. */
  account?: AccountStamp | null;
  /** The name of that user, for colleagues who find the write refused. */
  userName?: string;
  /** The name of the record that it changes, as it stood on the screen. */
  about?: string;
  /** For a payment: what was collected. */
  amount?: number;
  /** The users to whom the server refused the right to it. */
  refusedTo?: readonly string[];
  /**
   * For typed values, by member: what their user saw there, and what that user had typed there before and still waited. A
   * write that is sent late replaces only these values.
   */
  seen?: Seen;
}

export type Seen = Readonly<Record<string, readonly unknown[]>>;

/** A write that the server refused for good. It is tried again now and then, until the server takes it or staff dismiss it. */
export interface RefusedMutation extends OfflineMutation {
  /** When it was refused last. */
  failedAt: number;
  /** What the server said. */
  reason: string;
  /** How often it was refused. Missing in entries of earlier versions. */
  refusals?: number;
  /**
   * The write was never sent, because somebody had set other values meanwhile: these. Only staff can tell which are right.
   */
  now?: UnknownRecord;
}
