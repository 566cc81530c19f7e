/** A trading day as the server sends it. */
export interface BusinessDay {
  _id?: string;
  /** "YYYY-MM-DD" */
  businessDate?: string;
  status?: string;
  openedAt?: string;
  closedAt?: string | null;
  notes?: string;
}

export interface BusinessShift {
  _id?: string;
  label?: string;
  startedAt?: string;
}

export interface SalesTotals {
  totalSales?: number;
  totalOrders?: number;
}
