/*
 * Lists sales hour by hour with amount, share and order count, and names the quiet hours in a note
 * below. hourStats supplies the peak hour and the total that the shares refer to, and quietHours
 * picks the hours for the note. The peak row is tinted, while the chosen row gets a bar and a bold
 * amount, so one row can carry both marks.
 */
import { StyleSheet, Text, View } from 'react-native';
import { formatHour } from '@/domain/reports/reportDates';
import type { HourSales } from '@/domain/reports/types';
import { formatMsg, useTranslation } from '@/i18n';
import { Colors, FontWeight, Layout, Space, Type } from '@/theme';
import { formatWholeRupees } from '@/utils/money';
import { hourStats, hoursText, quietHours } from './hourly';

interface Props {
  hourly: HourSales[];
  revenue: number;
  timezone: string;
  /**
   * Null marks no row, as no hour equals it.
   */
  chosenHour: number | null;
}

export function HourTable({ hourly, revenue, timezone, chosenHour }: Props) {
  const { t } = useTranslation();
  const stats = hourStats(hourly, revenue);
  // The shares and the peak depend on the stats, so without them there is no table.
  if (!stats) return null;
  const quiet = quietHours(hourly);
  // The order must match the columns at the end and the cells of each row. The texts also serve as
  // keys, so they have to differ from each other.
  const heads = [t.reportHourColHour, t.reportHourColSales, t.reportHourColPctNet, t.reportHourColOrd];
  return (
    <View>
      <Text style={styles.title}>{t.reportHourTableTitle}</Text>
      <Text style={styles.note}>
        {timezone ? formatMsg(t.reportHourTableSubWithTz, { tz: timezone }) : t.reportHourTableSubNoTz}
      </Text>
      <View style={[styles.row, styles.head]}>
        {heads.map((head, place) => (
          <Text key={head} style={[styles.note, columns[place]]}>
            {head}
          </Text>
        ))}
      </View>
      {hourly.map(({ hour, total, count }) => {
        const isChosen = hour === chosenHour;
        const ink = total > 0 ? styles.cell : styles.quietCell;
        // With a refTotal of 1000, an hour of 125 gives 12.5 and shows '13%'. An hour without
        // sales gets a dash, while a very small one can still round to '0%'.
        const share = total > 0 ? `${Math.round((total / stats.refTotal) * 100)}%` : '—';
        return (
          <View key={hour} style={[styles.row, hour === stats.peak.hour && styles.peak]}>
            {isChosen && <View style={styles.mark} />}
            <Text style={[ink, styles.hour]}>{formatHour(hour)}</Text>
            <Text style={[ink, styles.sales, isChosen && styles.bold]}>{formatWholeRupees(total)}</Text>
            <Text style={[ink, styles.share]}>{share}</Text>
            <Text style={[ink, styles.orders]}>{count}</Text>
          </View>
        );
      })}
      {quiet.length > 0 && (
        <Text style={[styles.note, styles.quiet]}>
          {formatMsg(t.reportHourQuietFull, { hours: hoursText(quiet) })}
        </Text>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  title: { ...Type.bodyMd, fontWeight: FontWeight.bold, color: Colors.textPrimary },
  note: { ...Type.label, fontWeight: FontWeight.regular, color: Colors.textSecondary },
  row: { flexDirection: 'row', gap: Space[1], paddingVertical: Space[1.5], paddingHorizontal: Space[2] },
  head: { marginTop: Space[2], borderBottomWidth: Layout.divider, borderColor: Colors.border },
  peak: { backgroundColor: Colors.primarySubtle },
  mark: { position: 'absolute', left: 0, top: 0, bottom: 0, width: 3, backgroundColor: Colors.primary },
  cell: { ...Type.body, color: Colors.textPrimary },
  quietCell: { ...Type.body, color: Colors.textHint },
  bold: { fontWeight: FontWeight.bold },
  hour: { flex: 3 },
  sales: { flex: 4, textAlign: 'right' },
  share: { flex: 3, textAlign: 'right' },
  orders: { flex: 3, textAlign: 'right' },
  quiet: { paddingTop: Space[2] },
});

/**
 * Stands after styles because it reads them as soon as the module loads.
 */
const columns = [styles.hour, styles.sales, styles.share, styles.orders];
