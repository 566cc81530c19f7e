/*
 * Edits one ingredient of an order draft: its quantity, the unit it is typed in, and its removal.
 * The card keeps no state. Each change goes up through `onChange` with the material's id and the
 * fields that differ, and comes back as a new `line`. The quantity stays the text that was typed,
 * and is converted here just to check it and to show the total.
 */
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { FieldRow } from '@/components/FieldRow';
import { TextField } from '@/components/TextField';
import { exactStockAmount } from '@/domain/inventory/quantities';
import { findEntryUnit, stockEntryUnits } from '@/domain/inventory/units';
import { useTranslation } from '@/i18n';
import { EntryUnitChips } from '@/screens/inventory/kit/EntryUnitChips';
import { useInventoryUiStyles } from '@/screens/inventory/kit/useInventoryUiStyles';
import { Colors, FontWeight, Space, Type } from '@/theme';
import { inEntryUnit, lineBaseQuantity, type PurchaseOrderDraftLine } from './draftLines';

/**
 * `isDeleted` says that the ingredient is gone from the inventory; its message then takes the
 * place of any about the quantity.
 */
interface Props {
  line: PurchaseOrderDraftLine;
  isDeleted: boolean;
  onChange: (materialId: string, part: Partial<PurchaseOrderDraftLine>) => void;
  onRemove: (materialId: string) => void;
}

export function DraftLineCard({ line, isDeleted, onChange, onRemove }: Props) {
  const { t } = useTranslation();
  const { lineCard } = useInventoryUiStyles();
  const { materialId, name, unit, orderedQuantity, entryUnitKey } = line;
  // Null means that the text can't be used as a quantity, and shows the error. Zero is no error
  // here, but gives no total either.
  const base = lineBaseQuantity(line);
  // With a single unit there is nothing to choose, so the chips are left out and the hint names
  // the stock unit.
  const hasChoice = stockEntryUnits(unit).length > 1;
  // Empty parts are filtered out before joining, so no separator is left dangling. The total is in
  // the stock unit and appears just where another unit could be chosen, since otherwise it would
  // repeat the field.
  const hint = [
    hasChoice ? findEntryUnit(unit, entryUnitKey).label : unit,
    t.poQtyHint,
    hasChoice && base ? `${exactStockAmount(base, unit)} total` : '',
  ];
  return (
    <View style={lineCard}>
      <View style={styles.head}>
        <Text style={styles.name}>{name}</Text>
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={`${t.delete}: ${name}`}
          hitSlop={12}
          onPress={() => onRemove(materialId)}
          style={({ pressed }) => pressed && styles.pressed}
        >
          <Text style={styles.remove}>{t.delete}</Text>
        </Pressable>
      </View>
      <FieldRow>
        <TextField
          label={t.poQtyPlaceholder}
          keyboardType="decimal-pad"
          selectTextOnFocus
          maxLength={20}
          value={orderedQuantity}
          onChangeText={(text) => onChange(materialId, { orderedQuantity: text })}
          error={isDeleted ? t.inventoryDeleted : base === null ? t.wastageQtyRequired : null}
        />
        {hasChoice && (
          <EntryUnitChips
            unit={unit}
            value={entryUnitKey}
            onChange={(entryUnit) => onChange(materialId, inEntryUnit(line, entryUnit))}
          />
        )}
      </FieldRow>
      <Text style={styles.hint}>{hint.filter(Boolean).join(' · ')}</Text>
    </View>
  );
}

/**
 * `flex: 1` on the name pushes the delete text to the right edge and makes a long name wrap before
 * it.
 */
const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'center', gap: Space[3] },
  name: { ...Type.bodyMd, flex: 1, fontWeight: FontWeight.bold, color: Colors.textPrimary },
  remove: { ...Type.label, color: Colors.badge.error.text },
  pressed: { opacity: 0.6 },
  hint: { ...Type.caption, color: Colors.textSecondary },
});
