import type { PosOrder } from '@/domain/orders/types';

export interface TableRow {
  _id?: string;
  id?: string;
  tableNumber?: string | number;
  name?: string;
  section?: string | null;
  capacity?: number;
  shape?: string | null;
  tableShape?: string | null;
  /** "available", "reserved" or "cleaning". Whether guests sit there, the orders tell. */
  status?: string;
  isActive?: boolean;
  location?: string;
  reservedTime?: string | null;
  /** The names of those who serve there. */
  assignedStaff?: string[];
  /** The running order; some servers send only its id. */
  currentOrder?: PosOrder | string | null;
  /** A guest's order, or an addition to the running one, that waits for staff; some servers send only its id. */
  pendingCustomerQrOrder?: PosOrder | string | null;
  /** All open orders of the table. */
  activeOrderCount?: number;
}
