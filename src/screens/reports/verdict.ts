/*
 * Judges the figures of a day or a period against the usual ones and puts the result into a
 * headline, a tone and tiers. `dailyAverage` turns the sum of the last days into figures for one
 * day, which both `tiersOf` and `businessVerdict` compare with. Without a baseline nothing is
 * called good or bad by comparison: the tiers turn neutral, and the verdict rests on the figures
 * alone.
 */
import type { IconName } from '@/components/Icon';
import type { ReportTotals } from '@/domain/reports/types';
import { formatMsg, type MessageKey, type TranslationTable } from '@/i18n';
import { formatRupees } from '@/utils/money';

/** Today, one chosen day, or a range of days. */
export type ReportMode = 'today' | 'custom' | 'range';

export type TierLevel = 'good' | 'avg' | 'bad' | 'neutral';

export interface Tier {
  label: MessageKey;
  level: TierLevel;
}

/**
 * For figures that can't be judged yet. A known baseline of zero gets its own label in
 * `tierVsAvg`.
 */
const NO_TIER: Tier = { label: 'reportEmDash', level: 'neutral' };

/** The figures with which today is compared. A member is missing while it is unknown. */
export interface Baseline {
  previousDay?: ReportTotals;
  /** The sum of the last days, and their number. */
  trail?: ReportTotals & { days: number };
}

/** The change in whole percent, or null if there is nothing to compare with. */
export const pctDelta = (current: number, base: number | null | undefined): number | null =>
  base && base > 0 ? Math.round(((current - base) / base) * 100) : null;

/** Set `invert` for a figure that is better when it is lower. */
export function tierVsAvg(value: number, baseline: number, { invert = false } = {}): Tier {
  // Written as a negation so that NaN ends here too, not just zero and negative numbers.
  if (!(baseline > 0)) return { label: 'reportTierNoBaseline', level: 'neutral' };
  const ratio = value / baseline;
  // The limits belong to the better tier. A ratio of 1.08 is good and 0.72 is average; inverted,
  // 0.92 is good and 1.08 is average.
  const [good, average, bad] = invert
    ? ([ratio <= 0.92, ratio <= 1.08, 'reportTierHigh'] as const)
    : ([ratio >= 1.08, ratio >= 0.72, 'reportTierSoft'] as const);
  if (good) return { label: invert ? 'reportTierEfficient' : 'reportTierStrong', level: 'good' };
  return average ? { label: 'reportTierAverage', level: 'avg' } : { label: bad, level: 'bad' };
}

/**
 * 70,000 from 7 days gives 10,000 a day. Without a trail both averages are 0, which callers take
 * as "no baseline".
 */
export const dailyAverage = (trail: Baseline['trail']) => ({
  avgDailyRev: trail ? trail.totalRevenue / trail.days : 0,
  avgDailyOrd: trail ? trail.orderCount / trail.days : 0,
});

/**
 * The order value is compared with revenue / orders of the whole trail, not with an average of
 * daily averages, so busy days weigh more.
 */
export function tiersOf({ totalRevenue, orderCount, averageOrderValue }: ReportTotals, { trail }: Baseline) {
  if (!trail) return { revTier: NO_TIER, ordTier: NO_TIER, aovTier: NO_TIER };
  const { avgDailyRev, avgDailyOrd } = dailyAverage(trail);
  return {
    revTier: tierVsAvg(totalRevenue, avgDailyRev),
    ordTier: tierVsAvg(orderCount, avgDailyOrd),
    aovTier:
      trail.orderCount > 0 ? tierVsAvg(averageOrderValue, trail.totalRevenue / trail.orderCount) : NO_TIER,
  };
}

export type Tone = 'good' | 'avg' | 'bad';

export const toneIcons: Record<Tone, IconName> = {
  good: 'trending-up',
  bad: 'trending-down',
  avg: 'bar-chart-outline',
};

/**
 * With a usual value of 0 nothing is low, since the comparison is strict.
 */
export const isLow = (value: number, usual: number): boolean => value < 0.55 * usual;

export function businessVerdict(
  mode: ReportMode,
  { totalRevenue, orderCount }: ReportTotals,
  { trail }: Baseline,
  t: TranslationTable,
): { headline: string; tone: Tone } {
  // A range is judged by its revenue alone; the trail holds daily figures and is not used.
  if (mode === 'range') {
    return totalRevenue > 0
      ? {
          headline: formatMsg(t.reportVerdictRangePaid, { amount: formatRupees(totalRevenue) }),
          tone: 'good',
        }
      : { headline: t.reportVerdictRangeNone, tone: 'bad' };
  }
  // Must come before the comparison, which would call an empty day soft.
  if (totalRevenue === 0 && orderCount === 0) {
    return {
      headline: mode === 'today' ? t.reportVerdictNoSalesToday : t.reportVerdictNoSalesDay,
      tone: 'bad',
    };
  }
  const { avgDailyRev, avgDailyOrd } = dailyAverage(trail);
  if (avgDailyRev > 0) {
    const hasLowRevenue = isLow(totalRevenue, avgDailyRev);
    // Both low is the worse case, so it is tested before low revenue alone.
    if (hasLowRevenue && isLow(orderCount, avgDailyOrd)) {
      return { headline: t.reportVerdictMomentumSoft, tone: 'bad' };
    }
    if (totalRevenue >= 1.08 * avgDailyRev && orderCount >= 0.95 * avgDailyOrd) {
      return { headline: t.reportVerdictStrong, tone: 'good' };
    }
    if (hasLowRevenue) return { headline: t.reportVerdictRevenueLow, tone: 'bad' };
    return { headline: t.reportVerdictSteady, tone: 'avg' };
  }
  // Reached without a usual revenue. Orders that brought in nothing end in the last headline.
  return totalRevenue > 0
    ? { headline: t.reportVerdictSnapshot, tone: 'avg' }
    : { headline: t.reportVerdictNoSalesDayShort, tone: 'bad' };
}
