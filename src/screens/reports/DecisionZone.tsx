/*
 * Puts a verdict, the revenue, two metrics and a revenue pulse at the head of a report. The totals
 * and the baseline go through businessVerdict for the sentence and its tone, and through tiersOf
 * for three gradings; the tables below turn tone and tier into colours. The detailed comparison
 * and the pulse hint depend on a switch in the comparisons, while verdict and gradings are worked
 * out regardless of it.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Icon } from '@/components/Icon';
import { Pill, type PillLook } from '@/components/Pill';
import type { ReportTotals } from '@/domain/reports/types';
import { formatMsg, type MessageKey, useTranslation } from '@/i18n';
import { BorderRadius, Colors, FontWeight, Space, Type } from '@/theme';
import { formatRupees, formatWholeRupees } from '@/utils/money';
import { AnimatedSales } from './AnimatedSales';
import { ComparisonsPanel } from './ComparisonsPanel';
import type { Comparisons } from './useComparisons';
import {
  businessVerdict,
  dailyAverage,
  type ReportMode,
  type Tier,
  type TierLevel,
  type Tone,
  tiersOf,
  toneIcons,
} from './verdict';

/**
 * Record asks for an entry per mode, so a mode added to ReportMode doesn't compile until it has a
 * heading here. The values are message keys, looked up when drawn.
 */
const eyebrows: Record<ReportMode, MessageKey> = {
  range: 'reportEyebrowPeriod',
  today: 'reportEyebrowToday',
  custom: 'reportEyebrowDay',
};

const toneLooks: Record<Tone, { background: string; icon: string }> = {
  good: { background: Colors.primarySubtle, icon: Colors.primary },
  bad: { background: '#ffe4e6', icon: '#be123c' },
  avg: { background: Colors.surfaceMuted, icon: Colors.textSecondary },
};

/**
 * Has 'neutral' beside the three tones. 'avg' is amber here, but takes the muted surface in
 * toneLooks.
 */
const tierPillStyle: Record<TierLevel, PillLook> = {
  good: { bg: Colors.primarySubtle, border: Colors.primaryTintBorder, fg: Colors.primary },
  bad: { bg: '#ffe4e6', border: '#fda4af', fg: '#be123c' },
  avg: { bg: '#fef3c7', border: '#fcd34d', fg: '#b45309' },
  neutral: { bg: Colors.surfaceMuted, border: Colors.border, fg: Colors.textSecondary },
};

interface Props {
  mode: ReportMode;
  summary: ReportTotals;
  comparisons: Comparisons;
  /**
   * Matters only when the amount is first drawn: AnimatedSales takes it as its initial state, so a
   * later change has no effect.
   */
  countFrom: number;
}

/** The top of the report: its main figures and a verdict on them. */
export function DecisionZone({ mode, summary, comparisons, countFrom }: Props) {
  const { t } = useTranslation();
  // isOn alone isn't enough for the pulse hint, which needs a trail too; the panel handles a
  // missing trail itself.
  const { baseline, isOn } = comparisons;
  const { headline, tone } = businessVerdict(mode, summary, baseline, t);
  const { revTier, ordTier, aovTier } = tiersOf(summary, baseline);
  const look = toneLooks[tone];
  return (
    <View style={styles.zone}>
      <Text style={styles.small}>{t[eyebrows[mode]]}</Text>
      <View style={[styles.verdict, { backgroundColor: look.background }]}>
        <Icon name={toneIcons[tone]} color={look.icon} />
        <Text style={styles.headline}>{headline}</Text>
      </View>
      <View>
        <Text style={styles.small}>{t.reportNetRevenuePaid}</Text>
        <AnimatedSales from={countFrom} sales={summary.totalRevenue} style={styles.revenue} />
      </View>
      <View style={styles.columns}>
        <Metric label={t.reportMetricOrders} value={String(summary.orderCount)} tier={ordTier} />
        <Metric
          label={t.reportMetricAvgTicket}
          value={formatRupees(summary.averageOrderValue)}
          tier={aovTier}
        />
      </View>
      <View style={styles.pulse}>
        <View style={styles.line}>
          <Text style={styles.label}>{t.reportRevenuePulse}</Text>
          <TierPill tier={revTier} />
        </View>
        {isOn && baseline.trail && <PulseHint trail={baseline.trail} />}
      </View>
      {isOn && <ComparisonsPanel summary={summary} comparisons={comparisons} />}
    </View>
  );
}

function PulseHint({ trail }: { trail: NonNullable<Comparisons['baseline']['trail']> }) {
  const { t } = useTranslation();
  // Trailing days without revenue have no average worth naming, so a paler text is shown instead
  // of an average of 0.
  if (trail.totalRevenue <= 0) return <Text style={styles.pale}>{t.reportPulseBaseline}</Text>;
  const avg = formatWholeRupees(dailyAverage(trail).avgDailyRev);
  return <Text style={styles.small}>{formatMsg(t.reportPulseHintAvg, { avg, days: trail.days })}</Text>;
}

/**
 * Takes the value as finished text, since one metric is a plain count and the other an amount of
 * money.
 */
const Metric = ({ label, value, tier }: { label: string; value: string; tier: Tier }) => (
  <View style={styles.metric}>
    <Text style={styles.small}>{label}</Text>
    <Text style={styles.figure}>{value}</Text>
    <TierPill tier={tier} />
  </View>
);

/**
 * A tier holds a message key and a level. The key is translated here, at drawing time, and the
 * level picks the colours.
 */
function TierPill({ tier }: { tier: Tier }) {
  const { t } = useTranslation();
  return <Pill label={t[tier.label]} look={tierPillStyle[tier.level]} />;
}

const styles = StyleSheet.create({
  zone: { gap: Space[4] },
  small: { ...Type.label, color: Colors.textSecondary },
  pale: { ...Type.label, color: Colors.textHint },
  verdict: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: Space[3],
    padding: Space[3],
    borderRadius: BorderRadius.md,
  },
  headline: { ...Type.bodyMd, flex: 1, fontWeight: FontWeight.bold, color: Colors.textPrimary },
  revenue: { ...Type.amount, fontVariant: ['tabular-nums'], color: Colors.textPrimary },
  columns: { flexDirection: 'row', gap: Space[3] },
  metric: {
    flex: 1,
    gap: Space[1],
    padding: Space[3],
    borderRadius: BorderRadius.md,
    backgroundColor: Colors.background,
  },
  figure: { ...Type.amountSm, color: Colors.textPrimary },
  pulse: { gap: Space[1] },
  line: { flexDirection: 'row', alignItems: 'center', gap: Space[2] },
  label: { ...Type.bodyMd, fontWeight: FontWeight.bold, color: Colors.textPrimary },
});
