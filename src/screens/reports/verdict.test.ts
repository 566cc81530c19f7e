/*
 * Checks the verdict, the tiers, the choice of the previous day and the insight cards of the
 * business report. `totals` builds the figures of a day or period, and `usual` is the baseline
 * that several tests share. Many cases lie on a limit or just beside it, so moving a limit in the
 * code fails a test here. The insight cases take the longer way: a raw report goes through the
 * reader and the payment rows before the cards are built.
 */
import { readDashboard } from '@/domain/reports/readDashboard';
import { translations } from '@/i18n';
import { businessInsightCards } from './insights';
import { mergedPaymentRows } from './payments';
import { newestBefore } from './useComparisons';
import { type Baseline, businessVerdict, pctDelta, tiersOf, tierVsAvg } from './verdict';

const t = translations.en;
/**
 * With no orders the average is 0, where 0 / 0 would give NaN.
 */
const totals = (totalRevenue: number, orderCount: number) => ({
  totalRevenue,
  orderCount,
  averageOrderValue: orderCount && totalRevenue / orderCount,
});
/** On average ₹10,000 and 20 orders a day. */
const usual: Baseline = { trail: { ...totals(70_000, 140), days: 7 } };

// Low is under 55 % of usual. 5,000 is below 5,500 and 10 orders are below 11, but 12 are not, so
// then only the revenue counts as low. A strong day needs 10,800 and 19 orders; with 18 it is just
// steady.
test.each([
  ['today', 5_000, 10, usual, t.reportVerdictMomentumSoft, 'bad'],
  ['today', 5_000, 12, usual, t.reportVerdictRevenueLow, 'bad'],
  ['today', 10_800, 19, usual, t.reportVerdictStrong, 'good'],
  ['today', 10_800, 18, usual, t.reportVerdictSteady, 'avg'],
  ['today', 500, 1, {}, t.reportVerdictSnapshot, 'avg'],
  ['today', 0, 0, usual, t.reportVerdictNoSalesToday, 'bad'],
  ['custom', 0, 0, {}, t.reportVerdictNoSalesDay, 'bad'],
  ['custom', 0, 1, {}, t.reportVerdictNoSalesDayShort, 'bad'],
  ['range', 12_345.5, 9, {}, '₹12,345.5 collected in this period', 'good'],
  ['range', 0, 0, {}, t.reportVerdictRangeNone, 'bad'],
] as const)('%s with ₹%d from %d orders', (mode, revenue, orders, baseline, headline, tone) => {
  expect(businessVerdict(mode, totals(revenue, orders), baseline, t)).toEqual({ headline, tone });
});

test('changes and tiers need something to compare with', () => {
  // -12.5 becomes -12, because `Math.round` takes a half upwards.
  expect([
    pctDelta(110, 100),
    pctDelta(0, 100),
    pctDelta(87.5, 100),
    pctDelta(5, 0),
    pctDelta(5, null),
  ]).toEqual([10, -100, -12, null, null]);
  // 108 and 72 lie exactly on the limits and still get the better tier.
  const levels = [108, 107, 72, 71].map((value) => tierVsAvg(value, 100).level);
  expect(levels).toEqual(['good', 'avg', 'avg', 'bad']);
  const inverted = [92, 108, 109].map((value) => tierVsAvg(value, 100, { invert: true }).level);
  expect(inverted).toEqual(['good', 'avg', 'bad']);

  const tierLabels = (baseline: Baseline) =>
    Object.values(tiersOf(totals(5_000, 10), baseline)).map(({ label }) => t[label]);
  // Revenue and orders are half the usual, but 5,000 / 10 and 70,000 / 140 are both ₹500 an order,
  // so the third tier is average.
  expect(tierLabels(usual)).toEqual(['Soft', 'Soft', 'Average']);
  expect(tierLabels({ trail: { ...totals(0, 0), days: 7 } })).toEqual(['No baseline', 'No baseline', '—']);
  // The usual figures aren't loaded yet.
  expect(tierLabels({})).toEqual(['—', '—', '—']);
});

test('the day before is the newest listed one, whether today is listed or not', () => {
  const days = ['03', '02', '01'].map((day) => ({ id: day, businessDate: `2026-03-${day}`, isOpen: false }));
  expect(newestBefore('2026-03-03', days)?.id).toBe('02');
  expect(newestBefore('2026-03-04', days)?.id).toBe('03');
  expect(newestBefore('2026-03-01', days)).toBeUndefined();
});

describe('insights', () => {
  // These calls run while the table of cases is built, so an error in one breaks the whole group
  // and not a single case.
  const titles = (
    mode: 'today' | 'range',
    report: object,
    shares: number[] = [],
    baseline: Baseline = {},
  ) => {
    const dash = readDashboard(report);
    const { summary } = dash;
    const payments = mergedPaymentRows(dash.payments, summary.totalRevenue);
    // Only the name, rank and share differ between the dishes.
    const items = shares.map((sharePct, place) => {
      const name = `Dish ${place + 1}`;
      return { name, nameHi: '', displayName: name, revenue: 1, quantity: 1, rank: place + 1, sharePct };
    });
    return businessInsightCards({ mode, dash, summary, baseline, payments, items }, t).map(
      ({ title }) => title,
    );
  };

  test.each([
    [
      'a soft day paid in cash',
      titles(
        'today',
        {
          summary: totals(500, 1),
          payments: [{ method: 'cash', total: 500 }],
          peakBlock: { label: '1 PM – 3 PM', total: 500 },
          insights: [' ', 'Open earlier.', 7],
        },
        [60, 30, 5],
        usual,
      ),
      [
        t.reportInsightSoftTitle,
        'Peak window: 1 PM – 3 PM',
        t.reportInsightUpiTitle,
        'Promote “Dish 3”',
        'Open earlier.',
      ],
    ],
    ['nothing sold', titles('today', { summary: totals(0, 0) }), [t.reportInsightNoOrdersTitle]],
    ['an empty range', titles('range', { summary: totals(0, 0) }), []],
    ['a single dish', titles('range', { summary: totals(500, 1) }, [5]), []],
  ])('%s', (_, found, expected) => expect(found).toEqual(expected));
});
