import { StyleSheet, Text, View } from 'react-native';
import { Icon } from '@/components/Icon';
import { Colors, FontWeight, Frame, IconSize, Space, Type } from '@/theme';

interface Props {
  lines: readonly string[];
  title?: string;
}

export function PurchaseOrderInsightsPanel({ lines, title = 'Purchase insights' }: Props) {
  if (lines.length === 0) return null;
  return (
    <View style={styles.panel}>
      <Icon name="sparkles-outline" size={IconSize.sm} color={Colors.primary} />
      <View style={styles.texts}>
        <Text style={styles.title}>{title}</Text>
        {lines.map((line) => (
          <Text key={line} style={styles.line}>{`• ${line}`}</Text>
        ))}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  panel: {
    ...Frame.lg,
    flexDirection: 'row',
    gap: Space[2],
    padding: Space[3],
    borderColor: Colors.primaryTintBorder,
    backgroundColor: Colors.primarySubtle,
  },
  texts: { flex: 1, gap: Space[0.5] },
  title: { ...Type.label, fontWeight: FontWeight.bold, color: Colors.primaryPressed },
  line: { ...Type.body, color: Colors.textPrimary },
});
