import { formatHour } from '@/domain/reports/reportDates';
import type { HourSales } from '@/domain/reports/types';
import type { MessageKey } from '@/i18n';

/** Figures about all hours of a chart. There are none if no hour has sales. */
export interface HourStats {
  peak: HourSales;
  low: HourSales;
  /** The average of the hours with sales. */
  avg: number;
  withSalesCount: number;
  /** The total that counts as 100 %. */
  refTotal: number;
  peakPct: number;
  lowPct: number;
}

const hasSales = ({ total }: HourSales): boolean => total > 0;

export const quietHours = (rows: HourSales[]): HourSales[] => rows.filter((row) => !hasSales(row));

/** "9 AM, 1 PM" */
export const hoursText = (rows: readonly HourSales[]): string =>
  rows.map(({ hour }) => formatHour(hour)).join(', ');

/** Without `isFullDay` only the hours with sales and those around them. */
export function hourlyRowsForChart(hourly: HourSales[], isFullDay: boolean): HourSales[] {
  if (isFullDay) return hourly;
  const first = hourly.findIndex(hasSales);
  if (first < 0) return hourly.slice(6);
  return hourly.slice(Math.max(0, first - 1), hourly.findLastIndex(hasSales) + 2);
}

export function hourStats(rows: HourSales[], revenue: number): HourStats | null {
  const sold = rows.filter(hasSales);
  const [first] = sold;
  if (!first) return null;
  const peak = sold.reduce((best, row) => (row.total > best.total ? row : best), first);
  const low = sold.reduce((least, row) => (row.total < least.total ? row : least), first);
  const sum = sold.reduce((total, row) => total + row.total, 0);
  const refTotal = revenue > 0 ? revenue : sum;
  const share = ({ total }: HourSales) => Math.round((total / refTotal) * 100);
  return {
    peak,
    low,
    avg: sum / sold.length,
    withSalesCount: sold.length,
    refTotal,
    peakPct: share(peak),
    lowPct: share(low),
  };
}

export type HourTier = 'empty' | 'peak' | 'low' | 'avg' | 'neutral';

export function hourlyTier({ hour, total }: HourSales, stats: HourStats | null): HourTier {
  if (!stats || total <= 0) return 'empty';
  if (hour === stats.peak.hour) return 'peak';
  if (stats.withSalesCount > 1 && hour === stats.low.hour) return 'low';
  return Math.abs(total - stats.avg) <= 0.35 * stats.avg ? 'avg' : 'neutral';
}

export const BAR_AREA_PX = 120;

/** `largest` is the total of the hour with the most sales. */
export function hourlyBarHeightPx(total: number, largest: number, tier: HourTier): number {
  if (total <= 0) return 0;
  const base = Math.max(8, Math.round((total / Math.max(1, largest)) * BAR_AREA_PX));
  if (tier === 'peak') return Math.max(22, Math.round(base * 1.06));
  if (tier === 'low') return Math.min(36, Math.max(8, Math.round(base * 0.88)));
  if (tier === 'avg') return Math.max(10, Math.round(base * 0.94));
  return tier === 'neutral' ? Math.max(11, base) : base;
}

const between = (least: number, value: number, most: number) => Math.min(most, Math.max(least, value));

/** `amountPx` is the width of the widest amount above a bar. A dense chart has no amounts. */
export function hourlyChartLayout(count: number, amountPx: number) {
  const dense = count > 9;
  const hours = Math.max(1, count);
  const gap = 5;
  const colW = dense
    ? between(28, Math.floor(340 / hours), 36)
    : Math.max(between(24, Math.floor(440 / hours), 42), Math.ceil(amountPx));
  return { dense, colW, gap, minWidth: Math.max(300, hours * colW + (hours - 1) * gap) };
}

/** Labels only every second, third or fourth hour when there are many: the labels would touch each other. */
export function hourlyShowTimeLabel(hour: number, count: number): boolean {
  const every = count <= 8 ? 1 : count <= 14 ? 2 : count <= 20 ? 3 : 4;
  return hour % every === 0;
}

export function hourlyInsightSuggestion(stats: HourStats): MessageKey {
  const { withSalesCount, peakPct, lowPct, peak, low } = stats;
  if (withSalesCount <= 1) return 'reportHourHintSingleHour';
  if (peakPct >= 35 && lowPct <= 12 && peak.hour !== low.hour) return 'reportHourHintPeakDom';
  return lowPct <= 5 && withSalesCount > 2 ? 'reportHourHintLowContrib' : 'reportHourHintDefault';
}
