/*
 * Draws one stock movement: a dot, the ingredient's title with the quantity, the source, and a
 * last line with who and when. The texts come from the movementTexts functions; this code picks
 * colours and layout. The dot is coloured by the kind of movement, the quantity by the direction
 * of the change, so the two can differ.
 */
import { StyleSheet, Text, View } from 'react-native';
import {
  formatHistoryTime,
  txnMaterialTitle,
  txnQtyWithUnit,
  txnSourceLabel,
} from '@/domain/inventory/movementTexts';
import type { MovementKind, StockTransaction } from '@/domain/inventory/readMovement';
import { BorderRadius, Box, Colors, FontWeight, Space, Type } from '@/theme';

/**
 * The Record type demands a colour for each MovementKind, so adding a kind without one here fails
 * the type check.
 */
const DOTS: Record<MovementKind, string> = {
  DEDUCTION: Colors.error,
  PURCHASE: Colors.success,
  WASTAGE: '#F97316',
  ADJUSTMENT: Colors.info,
};

interface Props {
  movement: StockTransaction;
  /** Shown if the movement doesn't name its ingredient. */
  fallbackName?: string;
}

export function MovementRow({ movement, fallbackName }: Props) {
  // A change of 0 counts as success: -2 takes the error colour, 0 and 3 the success colour. An
  // ADJUSTMENT of -2 therefore has an info dot beside an error-coloured quantity.
  const tone = movement.change < 0 ? 'error' : 'success';
  // Without an actor this stays falsy and is filtered out below, which leaves the time alone, with
  // no stray separator.
  const by = movement.actor && `By ${movement.actor}`;
  return (
    <View style={styles.row}>
      <View style={[styles.dot, { backgroundColor: DOTS[movement.kind] }]} />
      <View style={styles.texts}>
        <View style={styles.head}>
          <Text style={styles.title}>{txnMaterialTitle(movement, fallbackName)}</Text>
          <Text style={[styles.quantity, { color: Colors.badge[tone].text }]}>
            {txnQtyWithUnit(movement)}
          </Text>
        </View>
        <Text style={styles.source}>{txnSourceLabel(movement)}</Text>
        <Text style={styles.meta}>{[by, formatHistoryTime(movement.at)].filter(Boolean).join(' · ')}</Text>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { ...Box.md, flexDirection: 'row', gap: Space[3], padding: Space[3] },
  dot: { width: 8, height: 8, marginTop: Space[2], borderRadius: BorderRadius.full },
  texts: { flex: 1 },
  head: { flexDirection: 'row', gap: Space[2] },
  title: { ...Type.bodyMd, flex: 1, color: Colors.textPrimary },
  quantity: { ...Type.bodyMd, flexShrink: 0, fontWeight: FontWeight.bold, fontVariant: ['tabular-nums'] },
  source: { ...Type.label, fontWeight: FontWeight.regular, color: Colors.textMutedStrong },
  meta: { ...Type.caption, color: Colors.textSecondary },
});
