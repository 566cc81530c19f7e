import { useEffect, useState } from 'react';
import { Animated, type DimensionValue, StyleSheet, Text, View } from 'react-native';
import { glide } from '@/components/animation';
import { useTranslation } from '@/i18n';
import { BorderRadius, Colors, FontWeight, Layout, Space, Type } from '@/theme';

const ROWS = 5;
const PULSE_MS = 850;

/** Stands where the tables will be, while they are fetched for the first time. */
export function TablePickerLoadingGrid({ columns }: { columns: number }) {
  const { t } = useTranslation();
  const [opacity] = useState(() => new Animated.Value(0.42));
  useEffect(() => {
    const pulse = Animated.loop(
      Animated.sequence([glide(opacity, 1, PULSE_MS), glide(opacity, 0.42, PULSE_MS)]),
    );
    pulse.start();
    return () => pulse.stop();
  }, [opacity]);

  const bar = (width: DimensionValue, height: number) => (
    <Animated.View style={[styles.bar, { width, height, opacity }]} />
  );
  return (
    <View style={styles.page}>
      <Text style={styles.message}>{t.tableLoadingPleaseWait}</Text>
      <Text style={styles.hint}>{t.tableLoadingHint}</Text>
      {Array.from({ length: ROWS }, (_, row) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: they are all alike.
        <View key={row} style={styles.row}>
          {Array.from({ length: columns }, (_tile, column) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: they are all alike.
            <View key={column} style={styles.tile}>
              {bar('60%', 20)}
              {bar('45%', 28)}
              {bar('70%', 12)}
            </View>
          ))}
        </View>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, gap: Space[2.5], paddingHorizontal: Space[4], overflow: 'hidden' },
  message: { ...Type.bodyLg, fontWeight: FontWeight.bold, textAlign: 'center', color: Colors.textPrimary },
  hint: { ...Type.label, textAlign: 'center', color: Colors.textSecondary },
  row: { flexDirection: 'row', gap: Space[2.5] },
  tile: {
    flex: 1,
    gap: Space[3],
    padding: Space[3],
    borderWidth: Layout.divider,
    borderColor: Colors.border,
    borderRadius: BorderRadius.md,
  },
  bar: { borderRadius: BorderRadius.sm, backgroundColor: Colors.border },
});
