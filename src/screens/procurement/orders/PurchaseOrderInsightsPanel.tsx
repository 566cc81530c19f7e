/*
 * Shows a titled box with one bullet for each line of text, or nothing at all when there are no
 * lines, so a caller can pass its list without checking it first.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Icon } from '@/components/Icon';
import { Colors, FontWeight, Frame, IconSize, Space, Type } from '@/theme';

interface Props {
  /**
   * Each text also serves as its own React key, so two equal lines would clash and have to be
   * merged before they get here.
   */
  lines: readonly string[];
  title?: string;
}

export function PurchaseOrderInsightsPanel({ lines, title = 'Purchase insights' }: Props) {
  // Without this return an empty list would still leave a coloured box holding only its title.
  if (lines.length === 0) return null;
  return (
    <View style={styles.panel}>
      <View style={styles.head}>
        <Icon name="sparkles-outline" size={IconSize.sm} color={Colors.primary} />
        <Text style={styles.title}>{title}</Text>
      </View>
      {lines.map((line) => (
        <Text key={line} style={styles.line}>{`• ${line}`}</Text>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  panel: {
    ...Frame.lg,
    gap: Space[0.5],
    padding: Space[3],
    borderColor: Colors.primaryTintBorder,
    backgroundColor: Colors.primarySubtle,
  },
  head: { flexDirection: 'row', alignItems: 'center', gap: Space[2] },
  title: { ...Type.label, flexShrink: 1, fontWeight: FontWeight.bold, color: Colors.primaryPressed },
  line: { ...Type.body, color: Colors.textPrimary },
});
