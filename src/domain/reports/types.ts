export interface ReportTotals {
  /** Paid, in rupees. */
  totalRevenue: number;
  /** Of paid orders. */
  orderCount: number;
  averageOrderValue: number;
}

export interface HourSales {
  /** 0 to 23. */
  hour: number;
  total: number;
  count: number;
}

export interface DayTotals extends ReportTotals {
  businessDate: string;
}

export interface SoldItem {
  name: string;
  nameHi: string;
  revenue: number;
  quantity: number;
  /** 1 for the best. */
  rank: number;
}

/** The sales of a day or a range. */
export interface ReportDashboard {
  summary: ReportTotals;
  /** All 24 hours. */
  hourly: HourSales[];
  peakBlock: { label: string; total: number } | null;
  blocks2h: { label: string; total: number }[];
  /** Orders of no shift stand in a row without `shiftId`. */
  shifts: { shiftId: string; label: string; total: number }[];
  payments: { method: string; total: number; count: number }[];
  topItems: SoldItem[];
  /** The server's own advice. */
  insights: string[];
  timezone: string;

  /** Of one day. */
  businessDate: string;

  // Of a range.
  fromBusinessDate: string;
  toBusinessDate: string;
  calendarDaysInRange: number;
  perBusinessDay: DayTotals[];
}
