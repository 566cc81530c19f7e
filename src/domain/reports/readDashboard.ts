import {
  formatDecimal,
  isRecord,
  listOf,
  readText,
  type UnknownRecord,
  unwrapData,
} from '@/utils/serverValues';
import type { HourSales, ReportDashboard, ReportTotals } from './types';

/** Throws when the reply tells no totals: zeros would look like a day without sales. */
export function readDashboard(body: unknown): ReportDashboard {
  const report = unwrapData(body);
  const summary = isRecord(report) ? readSummary(report) : null;
  if (!isRecord(report) || !summary) throw new Error('The reply is no report');
  return {
    summary,
    hourly: normalizeReportHourly(report.hourly),
    peakBlock: isRecord(report.peakBlock) ? readLabelled(report.peakBlock) : null,
    blocks2h: recordsOf(report.blocks2h).map(readLabelled),
    shifts: recordsOf(report.shifts).map((shift) => ({
      ...readLabelled(shift),
      shiftId: readText(shift.shiftId),
    })),
    payments: recordsOf(report.payments).map(({ method, total, count }) => ({
      method: readText(method),
      total: formatDecimal(total),
      count: formatDecimal(count),
    })),
    topItems: recordsOf(report.topItems).map(({ name, nameHi, revenue, quantity, rank }, place) => ({
      name: readText(name),
      nameHi: readText(nameHi),
      revenue: formatDecimal(revenue),
      quantity: formatDecimal(quantity),
      rank: formatDecimal(rank) || place + 1,
    })),
    insights: [...new Set(listOf(report.insights).map(readText).filter(Boolean))],
    timezone: readText(report.timezone),
    businessDate: readText(report.businessDate),
    fromBusinessDate: readText(report.fromBusinessDate),
    toBusinessDate: readText(report.toBusinessDate),
    calendarDaysInRange: formatDecimal(report.calendarDaysInRange),
    perBusinessDay: recordsOf(report.perBusinessDay).map((day) => ({
      ...readTotals(day),
      businessDate: readText(day.businessDate),
    })),
  };
}

const recordsOf = (value: unknown) => listOf(value).filter(isRecord);

const readLabelled = ({ label, total }: UnknownRecord) => ({
  label: readText(label),
  total: formatDecimal(total),
});

const readTotals = (totals: UnknownRecord): ReportTotals => ({
  totalRevenue: formatDecimal(totals.totalRevenue),
  orderCount: formatDecimal(totals.orderCount),
  averageOrderValue: formatDecimal(totals.averageOrderValue),
});

/** Older replies hold the totals themselves, without the average. */
function readSummary(report: UnknownRecord): ReportTotals | null {
  if (isRecord(report.summary)) return readTotals(report.summary);
  if (report.totalRevenue == null && report.orderCount == null) return null;
  const { totalRevenue, orderCount } = readTotals(report);
  return totalsOf(totalRevenue, orderCount);
}

export const totalsOf = (totalRevenue: number, orderCount: number): ReportTotals => ({
  totalRevenue,
  orderCount,
  averageOrderValue: orderCount > 0 ? Math.round(totalRevenue / orderCount) : 0,
});

/** A bucket for each of the 24 hours. Older replies name the hour `_id`. */
export function normalizeReportHourly(list: unknown): HourSales[] {
  const hours = Array.from({ length: 24 }, (_, hour) => ({ hour, total: 0, count: 0 }));
  for (const { hour, _id, total, count } of recordsOf(list)) {
    const bucket = hours[Number(hour ?? _id ?? Number.NaN)];
    if (!bucket) continue;
    bucket.total += formatDecimal(total);
    bucket.count += formatDecimal(count);
  }
  return hours;
}
