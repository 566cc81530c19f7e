/*
 * Draws the sales of each hour as a row of bars that scrolls sideways, where each column is a
 * button that reports its hour. The estimated width of the peak's amount goes into
 * hourlyChartLayout, and the column width and gap that come back set both the columns and the
 * offset to which the chart scrolls. The chosen hour belongs to the parent, so a press marks
 * nothing until a new chosenHour arrives.
 */
import { useRef } from 'react';
import { Pressable, ScrollView, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { selectedButton } from '@/components/browserControls';
import { formatHour } from '@/domain/reports/reportDates';
import type { HourSales } from '@/domain/reports/types';
import { useTranslation } from '@/i18n';
import { BorderRadius, Colors, FontWeight, Layout, Space, Type } from '@/theme';
import { formatWholeRupees } from '@/utils/money';
import {
  BAR_AREA_PX,
  type HourStats,
  type HourTier,
  hourlyBarHeightPx,
  hourlyChartLayout,
  hourlyShowTimeLabel,
  hourlyTier,
} from './hourly';

/**
 * The Record type demands a colour for each HourTier, so a new tier fails to compile until it has
 * one. Empty and neutral share a colour.
 */
const barColors: Record<HourTier, string> = {
  empty: Colors.borderStrong,
  peak: Colors.primary,
  low: '#fca5a5',
  avg: '#fbbf24',
  neutral: Colors.borderStrong,
};

/**
 * Shared by the amount style and the width estimate, so that both change together.
 */
const AMOUNT_SIZE = 10;
/** Average width of a bold letter or digit, as a part of the font size. Commas count half. */
const GLYPH_WIDTH = 0.65;

/**
 * An estimate in pixels at font scale 1, made before any text is laid out. '1,200' has 5
 * characters and splits into 2 parts, which counts as 5 - 2 / 2 = 4 glyphs, so 4 * 0.65 * 10 = 26.
 */
const widthOf = (amount: string) =>
  (amount.length - amount.split(',').length / 2) * GLYPH_WIDTH * AMOUNT_SIZE;

interface Props {
  rows: readonly HourSales[];
  stats: HourStats | null;
  chosenHour: number | null;
  /**
   * Called for the chosen hour too, so the parent decides whether a second press clears it.
   */
  onHour: (hour: number) => void;
}

export function HourlyChart({ rows, stats, chosenHour, onHour }: Props) {
  const { t } = useTranslation();
  const { fontScale } = useWindowDimensions();
  // Without stats no column shows an amount, so a peak of 0 and an amount width of 0 are enough
  // for the layout.
  const peak = stats?.peak.total ?? 0;
  // The text grows with the user's font setting, so the estimate is scaled as well. The space at
  // both sides stays the same.
  const amountPx = widthOf(formatWholeRupees(peak)) * fontScale + 2 * Space[1];
  const { dense, colW, gap, minWidth } = hourlyChartLayout(rows.length, stats ? amountPx : 0);
  const scroll = useRef<ScrollView>(null);
  /** Where the first hour with sales begins, with one empty hour before it. */
  const start = (rows.findIndex(({ total }) => total > 0) - 1) * (colW + gap);
  // If the first row has sales, start is minus one column. If no row has any, findIndex gives -1
  // and start is minus two columns. The scroll handler turns both into 0.
  return (
    <View style={styles.chart}>
      <ScrollView
        ref={scroll}
        horizontal
        // Called at first and when the user switches between short and full day: scrolls to where the sales begin.
        onContentSizeChange={() => scroll.current?.scrollTo({ x: Math.max(0, start), animated: false })}
        contentContainerStyle={[styles.columns, { gap, minWidth }]}
      >
        {rows.map((row) => {
          const { hour, total } = row;
          // The tier sets the colour of the bar and takes part in its height, which is never below
          // 2. Hours without an amount get a line break as text, so that their columns stay two
          // text lines high like the others.
          const tier = hourlyTier(row, stats);
          const isChosen = hour === chosenHour;
          return (
            <Pressable
              key={hour}
              accessibilityRole="button"
              accessibilityLabel={`${formatHour(hour)}, ${formatWholeRupees(total)}`}
              {...selectedButton(isChosen)}
              onPress={() => onHour(hour)}
              style={[styles.hourColumn, { minWidth: colW }]}
            >
              <View style={[styles.column, isChosen && styles.chosen]}>
                {!dense && (
                  <Text style={styles.amount}>
                    {total > 0 && stats
                      ? `${formatWholeRupees(total)}\n${Math.round((total / stats.refTotal) * 100)}%`
                      : '\n'}
                  </Text>
                )}
                <View style={styles.barArea}>
                  <View
                    style={[
                      styles.bar,
                      {
                        height: Math.max(2, hourlyBarHeightPx(total, peak, tier)),
                        backgroundColor: barColors[tier],
                      },
                    ]}
                  />
                </View>
              </View>
              <Text style={styles.hour}>
                {hourlyShowTimeLabel(hour, rows.length) ? formatHour(hour) : ' '}
              </Text>
            </Pressable>
          );
        })}
      </ScrollView>
      {dense && <Text style={styles.hint}>{t.reportHourlyDenseHint}</Text>}
    </View>
  );
}

/**
 * Each column has a border even when it is not chosen, so choosing one changes a colour and moves
 * nothing.
 */
const styles = StyleSheet.create({
  chart: { gap: Space[2] },
  columns: { flexGrow: 1, alignItems: 'flex-end', paddingBottom: Space[2] },
  // On a wide window the columns don't grow any further.
  hourColumn: { flex: 1, maxWidth: 72 },
  column: {
    borderWidth: Layout.divider,
    borderColor: Colors.border,
    borderRadius: BorderRadius.sm,
    overflow: 'hidden',
  },
  chosen: { borderColor: Colors.primary },
  amount: {
    fontSize: AMOUNT_SIZE,
    lineHeight: 14,
    fontWeight: FontWeight.bold,
    textAlign: 'center',
    color: Colors.textPrimary,
  },
  // The peak's bar is drawn a little higher than the scale (`hourlyBarHeightPx`).
  barArea: { justifyContent: 'flex-end', height: Math.ceil(BAR_AREA_PX * 1.06) + Space[1] },
  bar: {
    marginHorizontal: Space[0.5],
    borderTopLeftRadius: BorderRadius.xs,
    borderTopRightRadius: BorderRadius.xs,
  },
  // The label is wider than its column. That is fine, because its neighbours have no label then.
  hour: {
    ...Type.caption,
    marginHorizontal: -Space[1.5],
    fontSize: 10,
    textAlign: 'center',
    color: Colors.textSecondary,
  },
  hint: { ...Type.label, fontWeight: FontWeight.regular, color: Colors.textSecondary },
});
