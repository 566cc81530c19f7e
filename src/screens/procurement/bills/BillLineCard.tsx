/*
 * Edits one line of a hand-written bill: the ingredient's name and total on top, then its number
 * fields and a delete button. The card keeps no state. Typed text goes up through `onChange` and
 * comes back in `line`, and `billFields` reads the same text to tell whether a field needs an
 * error.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Button } from '@/components/Button';
import { FieldRow } from '@/components/FieldRow';
import { TextField } from '@/components/TextField';
import type { TypedBillLine } from '@/domain/procurement/billForm';
import { formatMsg, useTranslation } from '@/i18n';
import { useInventoryUiStyles } from '@/screens/inventory/kit/useInventoryUiStyles';
import { Colors, FontWeight, Space, Type } from '@/theme';
import { billFields } from './useBillForm';

interface Props {
  /**
   * Quantity, price and GST are text as typed, so an input that is no number yet stays in its
   * field beside the error instead of being replaced.
   */
  line: TypedBillLine;
  /** Rupees, with its tax. */
  total: number;
  /**
   * Gets the changed field alone, such as `{ qty: '2.5' }`; the owner of the lines has to merge it
   * into the line with this id.
   */
  onChange: (itemId: string, part: Partial<TypedBillLine>) => void;
  /**
   * Lines are told apart by item id, not by position, so the list can hold an ingredient just
   * once.
   */
  onRemove: (itemId: string) => void;
}

export function BillLineCard({ line, total, onChange, onRemove }: Props) {
  const { t } = useTranslation();
  const { lineCard } = useInventoryUiStyles();
  // The unit is shown behind the quantity but can't be edited here. `billFields` also uses it to
  // read the quantity.
  const { itemId, itemName, unit } = line;
  return (
    <View style={[lineCard, styles.card]}>
      <View style={styles.head}>
        <Text style={styles.name}>{itemName}</Text>
        <Text style={styles.total}>₹{total.toFixed(2)}</Text>
      </View>
      <FieldRow>
        {billFields(line, t).map(({ name, label, value }) => (
          <TextField
            key={name}
            label={label}
            keyboardType="decimal-pad"
            selectTextOnFocus
            maxLength={20}
            value={line[name]}
            onChangeText={(text) => onChange(itemId, { [name]: text })}
            trailing={name === 'qty' && <Text style={styles.unit}>{unit}</Text>}
            error={value === null ? formatMsg(t.peNumberWanted, { field: label }) : null}
          />
        ))}
        <View style={styles.end}>
          <Button label={t.delete} variant="destructive" size="sm" onPress={() => onRemove(itemId)} />
        </View>
      </FieldRow>
    </View>
  );
}

const styles = StyleSheet.create({
  card: { gap: Space[3] },
  head: { flexDirection: 'row', alignItems: 'center', gap: Space[3] },
  name: { ...Type.bodyMd, flex: 1, fontWeight: FontWeight.bold, color: Colors.textPrimary },
  total: { ...Type.bodyMd, fontWeight: FontWeight.bold, color: Colors.primary },
  unit: { ...Type.label, flexShrink: 0, maxWidth: '50%', color: Colors.textSecondary },
  end: { flex: 1, alignItems: 'flex-end', justifyContent: 'flex-end', paddingBottom: Space[2] },
});
