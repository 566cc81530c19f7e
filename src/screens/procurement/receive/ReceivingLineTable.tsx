/*
 * Lists the lines of an order as rows that can be chosen, with what was ordered, what is coming in
 * now and how far each line is. The table holds no state: the parent says which row is selected,
 * hears of a press through onSelect, and learns through onPlace where a row lies so that it can
 * put something beside it.
 */
import { Pressable, StyleSheet, Text, View } from 'react-native';
import {
  fmtReceiveQty,
  type ReceivingLine,
  receivedNow,
  receiveLineProgressPct,
} from '@/domain/procurement/arrivingGoods';
import { Box, Colors, FontWeight, Layout, Space, Type } from '@/theme';

interface Props {
  lines: readonly ReceivingLine[];
  /**
   * With undefined no row is marked, since the comparison with a row's id then fails for all of
   * them.
   */
  selectedId: string | undefined;
  /**
   * Called on a press even if that row is already the selected one.
   */
  onSelect: (ingredientId: string) => void;
  /** Where a row lies in the table. */
  onPlace: (ingredientId: string, top: number) => void;
}

/**
 * Each row reports its top edge from its layout event, measured from the table's own view and not
 * from the screen. The event comes after the first drawing and again when the layout changes, so a
 * receiver must accept repeated calls for one id and overwrite the older place.
 */
export const ReceivingLineTable = ({ lines, selectedId, onSelect, onPlace }: Props) => (
  <View style={styles.table}>
    <View style={styles.row}>
      <Text style={[styles.caption, styles.name]}>INGREDIENT</Text>
      <Text style={[styles.caption, styles.figure]}>ORDERED</Text>
      <Text style={[styles.caption, styles.figure]}>RECEIVING</Text>
      <Text style={[styles.caption, styles.percent]}>%</Text>
    </View>
    {lines.map((line) => {
      // The id serves as the row's key, as its mark of selection and as the name under which its
      // place is reported, so two lines with the same id would be mixed up.
      const { ingredientId, name, ordered, unit } = line;
      // The amount of this delivery alone, without what came earlier. Nothing received shows a
      // dash instead of a zero.
      const quantity = receivedNow(line);
      const percent = receiveLineProgressPct(line);
      return (
        <Pressable
          key={ingredientId}
          accessibilityRole="button"
          aria-selected={ingredientId === selectedId}
          onPress={() => onSelect(ingredientId)}
          onLayout={({ nativeEvent }) => onPlace(ingredientId, nativeEvent.layout.y)}
          style={({ pressed }) => [
            styles.row,
            styles.line,
            (pressed || ingredientId === selectedId) && styles.selected,
          ]}
        >
          <Text numberOfLines={1} style={[styles.text, styles.name, styles.strong]}>
            {name}
          </Text>
          <Text style={[styles.text, styles.figure]}>{fmtReceiveQty(ordered, unit)}</Text>
          <Text style={[styles.text, styles.figure, quantity > 0 && styles.strong]}>
            {quantity > 0 ? fmtReceiveQty(quantity, unit) : '—'}
          </Text>
          <Text style={[styles.text, styles.percent, percent >= 100 ? styles.complete : styles.open]}>
            {percent}%
          </Text>
        </Pressable>
      );
    })}
  </View>
);

/**
 * The heading and the lines share the row style and the same column styles, which keeps the
 * columns under their captions. The percent column has a fixed width and the rest is split 1.4 to
 * 1 to 1: of 340 points the name gets 140 and each figure 100.
 */
const styles = StyleSheet.create({
  table: { ...Box.lg, overflow: 'hidden' },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: Space[2],
    paddingHorizontal: Space[3],
    paddingVertical: Space[2],
  },
  line: { minHeight: Layout.minTapTarget, borderTopWidth: Layout.divider, borderColor: Colors.divider },
  selected: { backgroundColor: Colors.primarySubtle },
  caption: { ...Type.caption, fontWeight: FontWeight.medium, color: Colors.textSecondary },
  text: { ...Type.label, fontWeight: FontWeight.regular, color: Colors.textMutedStrong },
  name: { flex: 1.4 },
  figure: { flex: 1 },
  percent: { width: 44, textAlign: 'right' },
  strong: { fontWeight: FontWeight.bold, color: Colors.textPrimary },
  open: { fontWeight: FontWeight.bold, color: Colors.primary },
  complete: { fontWeight: FontWeight.bold, color: Colors.badge.success.text },
});
