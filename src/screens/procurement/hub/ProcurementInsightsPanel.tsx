/*
 * Shows up to three short insight lines as chips beside an illustration, and nothing at all when
 * there are none. It keeps no state: the caller builds the lines and their order decides which are
 * seen.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Icon } from '@/components/Icon';
import { AppIllustration } from '@/components/illustrations/AppIllustration';
import { BorderRadius, Colors, FontWeight, Frame, IconSize, Space, Type } from '@/theme';

interface Props {
  /**
   * Most important first, since lines after the third are dropped: of five lines, the last two
   * don't show. The text is also the React key, so the shown lines must differ from each other.
   */
  lines: readonly string[];
  /**
   * The default replaces only a missing title; an empty string would be drawn as it is.
   */
  title?: string;
}

export function ProcurementInsightsPanel({ lines, title = 'Insights' }: Props) {
  // Returns before any layout, so an empty panel leaves no frame or illustration behind.
  if (lines.length === 0) return null;
  return (
    <View style={styles.panel}>
      <View style={styles.texts}>
        <View style={styles.head}>
          <Icon name="sparkles-outline" size={IconSize.sm} color={Colors.primary} />
          <Text style={styles.title}>{title}</Text>
        </View>
        <View style={styles.chips}>
          {lines.slice(0, 3).map((line) => (
            <View key={line} style={styles.chip}>
              <View style={styles.dot} />
              <Text style={styles.line}>{line}</Text>
            </View>
          ))}
        </View>
      </View>
      <AppIllustration scene="loading-analytics" size={72} />
    </View>
  );
}

/**
 * `texts` takes the width the illustration leaves. Chips wrap to new rows, and `maxWidth` with the
 * line's `flexShrink` makes a long insight break inside its chip instead of running past the
 * panel.
 */
const styles = StyleSheet.create({
  panel: {
    ...Frame.lg,
    flexDirection: 'row',
    alignItems: 'center',
    gap: Space[3],
    padding: Space[3],
    borderColor: Colors.primaryTintBorder,
    backgroundColor: Colors.primarySubtle,
  },
  texts: { flex: 1, gap: Space[2] },
  head: { flexDirection: 'row', alignItems: 'center', gap: Space[2] },
  title: { ...Type.label, flexShrink: 1, fontWeight: FontWeight.bold, color: Colors.primaryPressed },
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: Space[1.5] },
  chip: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: Space[1.5],
    maxWidth: '100%',
    paddingVertical: Space[0.5],
    paddingHorizontal: Space[2.5],
    borderRadius: BorderRadius.full,
    backgroundColor: Colors.surface,
  },
  dot: { width: 6, height: 6, borderRadius: BorderRadius.full, backgroundColor: Colors.primary },
  line: { ...Type.label, flexShrink: 1, color: Colors.textPrimary },
});
