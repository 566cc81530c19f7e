import type { StoredRecord } from '../core/store';

export interface Notification extends StoredRecord {
  title: string;
  message: string;
  type: 'info' | 'warning' | 'error' | 'success' | 'announcement';
  link: string | null;
  /** null: a broadcast to every user of the restaurant. */
  userId: string | null;
  readBy: string[];
  sender: { name: string } | null;
}
