/*
 * Draws one line of a record: a title, an optional amount beside it and optional details below.
 * The box comes from the kit's shared styles, the text styles are local.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Colors, FontWeight, Space, Type } from '@/theme';
import { useInventoryUiStyles } from './useInventoryUiStyles';

interface Props {
  title: string;
  meta?: string;
  amount?: string;
}

/**
 * An empty string hides the amount or the details just as a missing one does.
 */
export function InventoryLineCard({ title, meta, amount }: Props) {
  const { lineCard } = useInventoryUiStyles();
  return (
    <View style={lineCard}>
      <View style={styles.head}>
        <Text style={styles.title}>{title}</Text>
        {amount ? <Text style={styles.amount}>{amount}</Text> : null}
      </View>
      {meta ? <Text style={styles.meta}>{meta}</Text> : null}
    </View>
  );
}

/**
 * The title takes the free width and the amount doesn't shrink, so a long title can't squeeze the
 * figure.
 */
const styles = StyleSheet.create({
  head: { flexDirection: 'row', gap: Space[2] },
  title: { ...Type.bodyMd, flex: 1, color: Colors.textPrimary },
  amount: { ...Type.bodyMd, flexShrink: 0, fontWeight: FontWeight.bold, color: Colors.textPrimary },
  meta: { ...Type.label, fontWeight: FontWeight.regular, color: Colors.textSecondary },
});
