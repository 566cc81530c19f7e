/*
 * Shows one raw material of a recipe as a card, with a field for its quantity and a bin to remove
 * it. It keeps no state: typed text and removals go to the parent under the material's id, and the
 * parent's new line comes back as the field's value.
 */
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { Icon } from '@/components/Icon';
import { TextField } from '@/components/TextField';
import { exactNumber } from '@/domain/inventory/quantities';
import type { RecipeLine } from '@/domain/inventory/recipes/lines';
import { materialDisplayName } from '@/domain/inventory/stockRules';
import { formatMsg, useTranslation } from '@/i18n';
import { Colors, IconSize, Space, Type } from '@/theme';
import { useInventoryUiStyles } from '../kit/useInventoryUiStyles';

interface Props {
  line: RecipeLine;
  /**
   * Shown as an error on the field; the quantity can still be edited and the line removed.
   */
  isDeleted: boolean;
  /**
   * Gets the text just as typed, so '0.' is passed on as it stands and parsing is left to the
   * parent.
   */
  onChange: (materialId: string, part: Pick<RecipeLine, 'quantity'>) => void;
  onRemove: (materialId: string) => void;
}

export function RecipeLineCard({ line: { rawMaterial, quantity }, isDeleted, onChange, onRemove }: Props) {
  const { t } = useTranslation();
  const { lineCard } = useInventoryUiStyles();
  const { _id, unit, currentStock } = rawMaterial;
  // Also goes into the bin's spoken label, which would name nothing if this were empty.
  const name = materialDisplayName(rawMaterial) || t.inventoryFormTitle;
  // Only an unknown stock hides the hint; a stock of 0 is still shown.
  const stock =
    currentStock === undefined
      ? undefined
      : formatMsg(t.recipeStockLine, { amount: exactNumber(currentStock), unit });
  return (
    <View style={[lineCard, styles.line]}>
      <View style={styles.field}>
        <TextField
          label={name}
          hint={stock}
          error={isDeleted ? t.inventoryDeleted : null}
          placeholder="0"
          keyboardType="decimal-pad"
          maxLength={20}
          value={quantity}
          onChangeText={(text) => onChange(_id, { quantity: text })}
          trailing={<Text style={styles.unit}>{unit || '—'}</Text>}
        />
      </View>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={formatMsg(t.recipeRemoveA11y, { name })}
        onPress={() => onRemove(_id)}
        style={({ pressed }) => [styles.bin, pressed && styles.pressed]}
      >
        <Icon name="trash-outline" size={IconSize.sm} color={Colors.badge.error.text} />
      </Pressable>
    </View>
  );
}

const styles = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'center', gap: Space[1], paddingRight: Space[1] },
  field: { flex: 1 },
  unit: { ...Type.label, flexShrink: 0, maxWidth: '50%', color: Colors.textSecondary },
  bin: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
  pressed: { opacity: 0.5 },
});
