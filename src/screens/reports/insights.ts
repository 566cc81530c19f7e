/*
 * Turns the figures of a report into a list of short cards with advice. Each rule looks at the
 * figures independently and adds at most one card, so several can appear together. The order of
 * the rules is the order on the screen, and the report's own insights follow last.
 */
import type { ReportDashboard, ReportTotals, SoldItem } from '@/domain/reports/types';
import { formatMsg, type TranslationTable } from '@/i18n';
import { formatRupees, formatWholeRupees } from '@/utils/money';
import type { PaymentRow } from './payments';
import { type Baseline, dailyAverage, isLow, type ReportMode } from './verdict';

export interface InsightCard {
  icon: string;
  title: string;
  body?: string;
}

interface Figures {
  mode: ReportMode;
  dash: ReportDashboard;
  summary: ReportTotals;
  baseline: Baseline;
  payments: PaymentRow[];
  items: (SoldItem & { sharePct: number; displayName: string })[];
}

export function businessInsightCards(figures: Figures, t: TranslationTable): InsightCard[] {
  const { mode, dash, summary, baseline, payments, items } = figures;
  const { totalRevenue, orderCount } = summary;
  const cards: InsightCard[] = [];

  // The trail may still be missing while the comparison loads; `days` then falls back to 0 in the
  // text.
  const { avgDailyRev } = dailyAverage(baseline.trail);
  if (totalRevenue > 0 && isLow(totalRevenue, avgDailyRev)) {
    const body = formatMsg(t.reportInsightSoftBody, {
      rev: formatRupees(totalRevenue),
      avg: formatWholeRupees(avgDailyRev),
      days: baseline.trail?.days ?? 0,
    });
    cards.push({ icon: '⚠️', title: t.reportInsightSoftTitle, body });
  }
  // Both figures must be zero, so a day with orders but no revenue doesn't count as one without
  // orders. Ranges never get this card.
  if (totalRevenue === 0 && orderCount === 0 && mode !== 'range') {
    cards.push({ icon: '📋', title: t.reportInsightNoOrdersTitle, body: t.reportInsightNoOrdersBody });
  }
  const { peakBlock } = dash;
  if (peakBlock && peakBlock.total > 0 && peakBlock.label) {
    const title = formatMsg(t.reportInsightPeakTitle, { label: peakBlock.label });
    cards.push({ icon: '🔥', title, body: t.reportInsightPeakBody });
  }
  // A method without a row counts as 0. The card therefore needs cash takings and no UPI takings
  // at all.
  const paidBy = (wanted: string) => payments.find(({ method }) => method === wanted)?.total ?? 0;
  if (totalRevenue > 0 && paidBy('upi') === 0 && paidBy('cash') > 0) {
    cards.push({ icon: '💡', title: t.reportInsightUpiTitle, body: t.reportInsightUpiBody });
  }
  // Takes the last item as the weakest, which relies on `items` being ordered from best to worst.
  // A single item is never singled out, nor is one whose share is 0.
  const weakest = items.length > 1 ? items.at(-1) : undefined;
  if (weakest && weakest.sharePct > 0 && weakest.sharePct <= 8) {
    const title = formatMsg(t.reportInsightPromoteTitle, { name: weakest.displayName });
    cards.push({ icon: '📈', title, body: t.reportInsightPromoteBody });
  }
  return [...cards, ...dash.insights.map((title) => ({ icon: '💡', title }))];
}
