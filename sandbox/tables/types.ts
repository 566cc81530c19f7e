import type { StoredRecord } from '../core/store';

/** What is stored of a table. Which orders it has is worked out from the orders at each read. */
export interface Table extends StoredRecord {
  tableNumber: string;
  name: string;
  section: string | null;
  capacity: number;
  shape: 'round' | 'square' | 'long' | null;
  status: 'available' | 'reserved' | 'cleaning';
  isActive: boolean;
  location: string;
  reservedTime: string | null;
  /** Names: not every waiter has an account. */
  assignedStaff: string[];
}
