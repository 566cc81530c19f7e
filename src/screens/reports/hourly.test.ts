/*
 * Pins down the arithmetic behind the hourly chart: which hours are shown, how each is classed,
 * which hint is chosen and how large the bars and columns get. Sales are written as pairs of hour
 * and total and pass through the real normalizer first. The figures then go from `hourStats` into
 * the tier and hint functions, as those depend on its result.
 */
import { normalizeReportHourly } from '@/domain/reports/readDashboard';
import {
  hourlyBarHeightPx,
  hourlyChartLayout,
  hourlyInsightSuggestion,
  hourlyRowsForChart,
  hourlyShowTimeLabel,
  hourlyTier,
  hourStats,
} from './hourly';

/**
 * Yields 24 rows even for a single sale, so a row's index is its hour.
 */
const day = (...sales: [hour: number, total: number][]) =>
  normalizeReportHourly(sales.map(([hour, total]) => ({ hour, total, count: 1 })));
/**
 * Only the first and last hour shown; one quiet hour is expected on either side of the trade, cut
 * off at the ends of the day.
 */
const hoursOf = (...sales: Parameters<typeof day>) => {
  const hours = hourlyRowsForChart(day(...sales), false).map(({ hour }) => hour);
  return [hours[0], hours.at(-1)];
};

test('the chart shows the hours around the trade', () => {
  expect(hoursOf([12, 5], [20, 5])).toEqual([11, 21]);
  expect(hoursOf([0, 5], [23, 5])).toEqual([0, 23]);
  expect(hoursOf()).toEqual([6, 23]);
  expect(hourlyRowsForChart(day([12, 5]), true)).toHaveLength(24);
});

// The average is 1420 / 6, about 237, and "avg" reaches 35 percent, about 83, to either side. So
// 250 and 170 are average, while the second 400 and the second 100 are neutral.
test('peak, low and average hours stand apart, the earliest among equals', () => {
  const rows = day([11, 100], [12, 400], [13, 400], [14, 100], [15, 250], [16, 170]);
  const stats = hourStats(rows, 0);
  expect(stats).toMatchObject({
    peak: { hour: 12 },
    low: { hour: 11 },
    refTotal: 1420,
    peakPct: 28,
    lowPct: 7,
  });
  expect(rows.slice(10, 17).map((row) => hourlyTier(row, stats))).toEqual([
    'empty',
    'low',
    'peak',
    'neutral',
    'neutral',
    'avg',
    'avg',
  ]);
  // A given revenue replaces the sum as 100 percent: 400 / 2840 rounds to 14.
  expect(hourStats(rows, 2840)?.peakPct).toBe(14);
  expect(hourStats(day(), 100)).toBeNull();
  // A lone hour is both peak and low, and peak must win.
  expect(hourlyTier({ hour: 12, total: 5, count: 1 }, hourStats(day([12, 5]), 0))).toBe('peak');
});

// In the third case the peak has 34 percent, just under the 35 that a dominant peak needs, so the
// weak last hour decides.
test.each([
  [[[12, 50]], 'reportHourHintSingleHour'],
  [
    [
      [12, 90],
      [13, 10],
    ],
    'reportHourHintPeakDom',
  ],
  [
    [
      [12, 34],
      [13, 33],
      [14, 31],
      [15, 2],
    ],
    'reportHourHintLowContrib',
  ],
  [
    [
      [12, 50],
      [13, 50],
    ],
    'reportHourHintDefault',
  ],
] as const)('%j reads %s', (sales, text) => {
  const stats = hourStats(day(...sales.map(([hour, total]) => [hour, total] as [number, number])), 0);
  expect(stats && hourlyInsightSuggestion(stats)).toBe(text);
});

test('small bars stay to be seen, and amounts have room', () => {
  // 120 px times 1.06 for the peak, rounded.
  expect(hourlyBarHeightPx(100, 100, 'peak')).toBe(127);
  expect(hourlyBarHeightPx(1, 1_000, 'low')).toBe(8);
  expect(hourlyBarHeightPx(90, 100, 'low')).toBe(36);
  expect(hourlyBarHeightPx(0, 100, 'empty')).toBe(0);

  expect(hourlyChartLayout(3, 20)).toEqual({ dense: false, colW: 42, gap: 5, minWidth: 300 });
  expect(hourlyChartLayout(9, 58)).toMatchObject({ dense: false, colW: 58, minWidth: 562 });
  // 340 / 24 is below the least width of 28, so the chart needs 24 * 28 + 23 * 5 = 787.
  expect(hourlyChartLayout(24, 58)).toMatchObject({ dense: true, colW: 28, minWidth: 787 });
  const labelled = [8, 14, 20, 24].map((count) =>
    [6, 7, 8, 9].filter((hour) => hourlyShowTimeLabel(hour, count)),
  );
  expect(labelled).toEqual([[6, 7, 8, 9], [6, 8], [6, 9], [8]]);
});
