/*
 * Shows the sales by hour: a short summary, the chart, the detail of a pressed hour and a table
 * that can be opened. The chart's rows follow from the hourly data and the full-day switch, and
 * the stats, the quiet hours and the detail are taken from those same rows, so they agree with the
 * bars. The table gets the hourly data as it came. The parent keeps the two switches and gets
 * changes through onView, while the chosen hour is state of this section.
 */
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Button } from '@/components/Button';
import { Icon } from '@/components/Icon';
import { formatHour } from '@/domain/reports/reportDates';
import type { HourSales, ReportDashboard } from '@/domain/reports/types';
import { formatMsg, useTranslation } from '@/i18n';
import { BorderRadius, Colors, FontWeight, IconSize, Space, Type } from '@/theme';
import { formatIndianNumber, formatWholeRupees } from '@/utils/money';
import { HourlyChart } from './HourlyChart';
import { HourTable } from './HourTable';
import {
  type HourStats,
  hourlyInsightSuggestion,
  hourlyRowsForChart,
  hourStats,
  hoursText,
  quietHours,
} from './hourly';
import { Section } from './Section';

export interface HourlyView {
  /** False shows only the hours with sales and those around them. */
  isFullDay: boolean;
  /**
   * Opening the table also turns on the full day. Closing it leaves the full day on.
   */
  isTableOpen: boolean;
}

interface Props {
  dash: ReportDashboard;
  revenue: number;
  isRange: boolean;
  view: HourlyView;
  /**
   * Gets the whole next view, not just the switch that changed.
   */
  onView: (view: HourlyView) => void;
}

export function HourlySection({ dash, revenue, isRange, view, onView }: Props) {
  const { t } = useTranslation();
  // Null means that no hour is chosen. Pressing the chosen hour again brings it back to null.
  const [hourDetailHour, setHourDetailHour] = useState<number | null>(null);
  const { hourly, timezone } = dash;
  const { isFullDay, isTableOpen } = view;
  const rows = hourlyRowsForChart(hourly, isFullDay);
  const stats = hourStats(rows, revenue);
  const quiet = quietHours(rows);
  // Looked up in the drawn rows, so an hour that the short day leaves out has no detail.
  const detailRow = rows.find(({ hour }) => hour === hourDetailHour);
  // Forgets a chosen hour that is no longer drawn, or its detail would come back by itself with
  // the full day. React repeats the render at once after this call, and the test for null keeps it
  // from looping.
  if (hourDetailHour !== null && !detailRow) setHourDetailHour(null);
  // The table button turns a view of false, false into true, true, and the next press gives a full
  // day with a closed table. The mismatch note tests the hourly data and not the drawn rows: it
  // appears when there is revenue but quietHours returns as many hours as there are.
  return (
    <Section
      title={t.reportHourlyTitle}
      lede={isRange ? formatMsg(t.reportHourlyRangeSub, { tz: timezone || 'Asia/Kolkata' }) : undefined}
      action={
        <Button
          size="sm"
          variant="secondary"
          label={isFullDay ? t.reportHourlyAuto : t.reportHourlyFull24}
          onPress={() => onView({ ...view, isFullDay: !isFullDay })}
        />
      }
    >
      {stats && <AtAGlance stats={stats} />}
      <Button
        variant="ghost"
        fullWidth
        label={isTableOpen ? t.reportHourlyExpandHide : t.reportHourlyExpandShow}
        leftIcon={
          <Icon
            name={isTableOpen ? 'chevron-up' : 'chevron-down'}
            size={IconSize.sm}
            color={Colors.primary}
          />
        }
        onPress={() => onView({ isFullDay: isFullDay || !isTableOpen, isTableOpen: !isTableOpen })}
      />
      {!isTableOpen && stats && quiet.length > 0 && (
        <Text style={styles.note}>{formatMsg(t.reportHourlyQuiet, { hours: hoursText(quiet) })}</Text>
      )}
      {revenue > 0 && quietHours(hourly).length === hourly.length && (
        <Text style={styles.note}>{t.reportHourlyMismatch}</Text>
      )}
      <HourlyChart
        rows={rows}
        stats={stats}
        chosenHour={hourDetailHour}
        onHour={(hour) => setHourDetailHour(hour === hourDetailHour ? null : hour)}
      />
      {stats && detailRow && <HourDetail row={detailRow} stats={stats} />}
      {isTableOpen && (
        <HourTable hourly={hourly} revenue={revenue} timezone={timezone} chosenHour={hourDetailHour} />
      )}
    </Section>
  );
}

/**
 * The suggestion arrives as a key of the translation table, so it is looked up in t like a fixed
 * text.
 */
function AtAGlance({ stats }: { stats: HourStats }) {
  const { t } = useTranslation();
  const { hour, total } = stats.peak;
  const amount = formatIndianNumber(total, 0, 0);
  return (
    <View style={styles.box}>
      <Text style={styles.note}>{t.reportAtAGlance}</Text>
      <Text style={styles.strong}>
        {formatMsg(t.reportAtAGlancePeak, { hour: formatHour(hour), amount })}
      </Text>
      <Text style={styles.note}>{t[hourlyInsightSuggestion(stats)]}</Text>
    </View>
  );
}

/**
 * The share is rounded to a whole percent of refTotal: 125 of 1000 is 12.5 and shows as 13. An
 * hour without sales shows no share. The live region lets Android's screen reader announce the
 * detail when another hour is pressed.
 */
function HourDetail({ row: { hour, total, count }, stats }: { row: HourSales; stats: HourStats }) {
  const { t } = useTranslation();
  const pct = Math.round((total / stats.refTotal) * 100);
  return (
    <View accessibilityLiveRegion="polite" style={styles.box}>
      <Text style={styles.strong}>{formatHour(hour)}</Text>
      <Text style={styles.amount}>
        {formatWholeRupees(total)}
        {total > 0 && formatMsg(t.reportHourDetailPctNet, { pct })}
      </Text>
      <Text style={styles.note}>
        {count === 1 ? t.reportHourDetailOrdersOne : formatMsg(t.reportHourDetailOrdersMany, { count })}
      </Text>
      <Text style={styles.note}>{t.reportHourDetailDismiss}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  box: {
    gap: Space[0.5],
    padding: Space[3],
    borderRadius: BorderRadius.md,
    backgroundColor: Colors.background,
  },
  strong: { ...Type.bodyMd, fontWeight: FontWeight.bold, color: Colors.textPrimary },
  amount: { ...Type.bodyMd, color: Colors.textPrimary },
  note: { ...Type.label, fontWeight: FontWeight.regular, color: Colors.textSecondary },
});
