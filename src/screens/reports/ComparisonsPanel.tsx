/*
 * Sets the report's revenue and orders against two earlier measures, each with its own condition.
 * Percentages against the previous day appear when there is one; otherwise a line takes their
 * place. Below, the daily averages of the trailing days appear if those days had revenue. Totals
 * and baseline come in as props, and the helpers from verdict do the arithmetic.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Icon, type IconName } from '@/components/Icon';
import type { ReportTotals } from '@/domain/reports/types';
import { formatMsg, useTranslation } from '@/i18n';
import { Colors, FontWeight, Frame, IconSize, Space, Type } from '@/theme';
import { formatIndianNumber, formatWholeRupees } from '@/utils/money';
import type { Comparisons } from './useComparisons';
import { dailyAverage, pctDelta } from './verdict';

/** Compares today with the day before and with the average of the last days. */
export function ComparisonsPanel({
  summary,
  comparisons,
}: {
  summary: ReportTotals;
  comparisons: Comparisons;
}) {
  const { t } = useTranslation();
  // hasYesterday picks the branch but doesn't narrow previousDay for the compiler, hence the
  // optional access below.
  const { hasYesterday, baseline } = comparisons;
  const { previousDay, trail } = baseline;
  // Runs even without a trail, so dailyAverage must accept a missing one. Its result is read only
  // where a trail with revenue exists.
  const { avgDailyRev, avgDailyOrd } = dailyAverage(trail);
  return (
    <View style={styles.panel}>
      <Text style={styles.title}>{t.reportCompareTitle}</Text>
      {hasYesterday ? (
        <>
          <Text style={styles.small}>{t.reportCompareVsYesterday}</Text>
          <View style={styles.columns}>
            <View style={styles.column}>
              <Text style={styles.small}>{t.reportCompareRevenue}</Text>
              <DeltaText change={pctDelta(summary.totalRevenue, previousDay?.totalRevenue)} />
            </View>
            <View style={styles.column}>
              <Text style={styles.small}>{t.reportMetricOrders}</Text>
              <DeltaText change={pctDelta(summary.orderCount, previousDay?.orderCount)} />
            </View>
          </View>
        </>
      ) : (
        <Text style={styles.small}>{t.reportCompareNoPrior}</Text>
      )}
      {trail && trail.totalRevenue > 0 && (
        <Text style={styles.small}>
          <Text style={styles.bold}>{formatMsg(t.reportCompareTrailing, { days: trail.days })}</Text>{' '}
          {formatMsg(t.reportCompareTrailingRev, {
            rev: formatWholeRupees(avgDailyRev),
            ord: formatIndianNumber(avgDailyOrd, 0, 1),
          })}
        </Text>
      )}
    </View>
  );
}

/**
 * A fall gets no sign here because the number brings its own minus: 5 becomes '+5%', -5 becomes
 * '-5%' and 0 stays '0%'.
 */
const lookOf = (change: number): { icon: IconName; color: string; sign: string } => {
  if (change === 0) return { icon: 'remove-outline', color: Colors.textSecondary, sign: '' };
  return change > 0
    ? { icon: 'trending-up-outline', color: '#16a34a', sign: '+' }
    : { icon: 'trending-down-outline', color: '#dc2626', sign: '' };
};

function DeltaText({ change }: { change: number | null }) {
  // Null means that there is no percentage to show, which is not the same as 0, no change. So it
  // gets a dash and no icon.
  if (change === null) return <Text style={styles.none}>—</Text>;
  const { icon, color, sign } = lookOf(change);
  return (
    <View style={styles.delta}>
      <Icon name={icon} size={IconSize.sm} color={color} />
      <Text style={[styles.change, { color }]}>{`${sign}${change}%`}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  panel: { ...Frame.md, gap: Space[2], padding: Space[3] },
  title: { ...Type.bodyMd, fontWeight: FontWeight.bold, color: Colors.textPrimary },
  small: { ...Type.label, fontWeight: FontWeight.regular, color: Colors.textSecondary },
  bold: { fontWeight: FontWeight.bold },
  columns: { flexDirection: 'row', gap: Space[3] },
  column: { flex: 1, gap: Space[0.5] },
  delta: { flexDirection: 'row', alignItems: 'center', gap: Space[1] },
  change: { ...Type.bodyLg, fontWeight: FontWeight.bold },
  none: { ...Type.bodyLg, color: Colors.textHint },
});
