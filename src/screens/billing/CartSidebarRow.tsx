/*
 * Draws one line of the order: name, notes, unit price times quantity, and the buttons for one
 * less and one more. It keeps no state of its own. A tap leaves through `onStep` with the line's
 * id and a step of 1 or -1, and the new quantity comes back as a prop.
 */
import { memo } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { Icon, type IconName } from '@/components/Icon';
import { haptics } from '@/platform/haptics';
import { Brand, Colors } from '@/theme';
import { formatRupees } from '@/utils/money';

export interface SidebarRow {
  /** From `dineInLineKey`. */
  id: string;
  name: string;
  qty: number;
  /**
   * Price of one piece. The row shows it beside the quantity, as in "120 × 3", and doesn't
   * multiply the two.
   */
  unit: number;
  /**
   * An empty string draws no notes line. `cartLinesFromStore` trims the text, so notes made only
   * of blanks arrive here as ''.
   */
  notes: string;
}

interface Props extends SidebarRow {
  /**
   * False leaves the minus button out altogether instead of disabling it; `canAdd` does the same
   * for the plus.
   */
  canTakeAway: boolean;
  canAdd: boolean;
  /**
   * Takes the id, so that one function can serve all rows. A new function on each render of the
   * parent would make `memo` useless.
   */
  onStep: (id: string, by: 1 | -1) => void;
}

/** Memoised, so that a change draws only its own line. */
export const CartSidebarRow = memo(function CartSidebarRow(row: Props) {
  const { id, name, qty, unit, notes, onStep } = row;
  return (
    <View style={styles.row}>
      <Text numberOfLines={2} style={styles.name}>
        {name}
      </Text>
      {notes !== '' && (
        <Text numberOfLines={1} style={styles.notes}>
          {notes}
        </Text>
      )}
      <View style={styles.line}>
        <Text style={styles.price}>{`${formatRupees(unit)} × ${qty}`}</Text>
        {row.canTakeAway && (
          <StepButton icon="remove" label={`Remove one ${name}`} onPress={() => onStep(id, -1)} />
        )}
        <Text style={styles.count}>{qty}</Text>
        {row.canAdd && <StepButton icon="add" label={`Add one ${name}`} onPress={() => onStep(id, 1)} />}
      </View>
    </View>
  );
});

function StepButton({ icon, label, onPress }: { icon: IconName; label: string; onPress: () => void }) {
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      hitSlop={4}
      onPress={() => {
        haptics.selection();
        onPress();
      }}
      style={({ pressed }) => [styles.button, pressed && styles.pressed]}
    >
      <Icon name={icon} size={20} color={Brand.primary} />
    </Pressable>
  );
}

const styles = StyleSheet.create({
  row: {
    paddingLeft: 12,
    paddingRight: 8,
    paddingVertical: 5,
    borderWidth: 1,
    borderColor: Colors.border,
    borderRadius: 12,
    backgroundColor: Colors.surface,
  },
  name: { fontSize: 14, lineHeight: 20, fontWeight: '600', color: Colors.textPrimary },
  notes: { fontSize: 12, lineHeight: 18, fontStyle: 'italic', color: Colors.textSecondary },
  line: { flexDirection: 'row', alignItems: 'center', minHeight: 40 },
  price: { flex: 1, fontSize: 13, fontVariant: ['tabular-nums'], color: Colors.textSecondary },
  count: {
    minWidth: 34,
    textAlign: 'center',
    fontSize: 16,
    fontWeight: '700',
    fontVariant: ['tabular-nums'],
    color: Colors.textPrimary,
  },
  button: {
    width: 40,
    height: 40,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 20,
    backgroundColor: Colors.primarySubtle,
  },
  pressed: { opacity: 0.6 },
});
