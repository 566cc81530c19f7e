/*
 * Draws one row per day with its revenue, order count and average order value, in the order in
 * which the days come in. It does no sums of its own.
 */
import { StyleSheet, Text, View } from 'react-native';
import { RowGroup } from '@/components/RowGroup';
import { formatBusinessDateLabel } from '@/domain/reports/reportDates';
import type { DayTotals } from '@/domain/reports/types';
import { formatMsg, useTranslation } from '@/i18n';
import { Colors, FontWeight, Space, Type } from '@/theme';
import { formatIndianNumber, formatRupees } from '@/utils/money';
import { Section } from './Section';

interface Props {
  /**
   * Each businessDate must occur once, as it is the key of its row.
   */
  days: readonly DayTotals[];
  /**
   * Picks the section's title only; how orders are grouped into days is settled before they get
   * here.
   */
  businessDayEnabled: boolean;
  timezone: string;
}

export function DayRows({ days, businessDayEnabled, timezone }: Props) {
  const { t } = useTranslation();
  // Without days the title would stand over an empty group, so the whole section is left out.
  if (days.length === 0) return null;
  // An empty timezone reads as 'local timezone' in the text under the title.
  const lede = formatMsg(t.reportSectionByDaySub, { tz: timezone || 'local timezone' });
  return (
    <Section title={businessDayEnabled ? t.reportSectionByBizDay : t.reportSectionByDay} lede={lede}>
      <RowGroup>
        {days.map(({ businessDate, totalRevenue, orderCount, averageOrderValue }) => (
          <View key={businessDate} style={styles.row}>
            <Text style={styles.date}>{formatBusinessDateLabel(businessDate)}</Text>
            <View style={styles.figures}>
              <Text style={styles.revenue}>{formatRupees(totalRevenue)}</Text>
              <Text style={styles.orders}>
                {formatMsg(t.reportDayRowAvg, {
                  orders: orderCount,
                  aov: formatIndianNumber(averageOrderValue),
                })}
              </Text>
            </View>
          </View>
        ))}
      </RowGroup>
    </Section>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: Space[3], paddingVertical: Space[2] },
  date: { ...Type.bodyMd, color: Colors.textPrimary },
  figures: { flex: 1, alignItems: 'flex-end' },
  revenue: { ...Type.bodyMd, fontWeight: FontWeight.bold, color: Colors.textPrimary },
  orders: { ...Type.caption, textAlign: 'right', color: Colors.textSecondary },
});
