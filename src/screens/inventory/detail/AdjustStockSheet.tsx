/*
 * Lets staff add to or reduce the stock of one ingredient. The typed text and the chosen entry
 * unit are turned into a quantity in the ingredient's own unit at each render, and the preview,
 * the save button and the request all use that one number. Saving goes through the shared write
 * helper, which closes the sheet through its callback.
 */
import { useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { BottomSheet } from '@/components/BottomSheet';
import { Button } from '@/components/Button';
import { FieldRow } from '@/components/FieldRow';
import { Segments } from '@/components/Segments';
import type { SheetState } from '@/components/SheetFor';
import { TextField } from '@/components/TextField';
import { useWrite } from '@/components/useWrite';
import { adjustStock } from '@/domain/inventory/changes';
import { readQuantity } from '@/domain/inventory/quantities';
import { materialDisplayName } from '@/domain/inventory/stockRules';
import type { RawMaterial, StockAdjustRequest } from '@/domain/inventory/types';
import { defaultEntryUnit, entryQtyToBase, findEntryUnit } from '@/domain/inventory/units';
import { formatMsg, useTranslation } from '@/i18n';
import { isSecondTap } from '@/platform/secondTap';
import { Colors, Type } from '@/theme';
import { EntryUnitChips } from '../kit/EntryUnitChips';
import { StockPreview } from './StockPreview';

interface Props extends SheetState {
  material: RawMaterial;
  initialType: StockAdjustRequest['type'];
  onClose: () => void;
}

export function AdjustStockSheet({ material, initialType, onClose, ...sheet }: Props) {
  const { t } = useTranslation();
  const { busy, write } = useWrite();
  // The prop gives only the first value; a later change of it doesn't move the switch.
  const [type, setType] = useState(initialType);
  const [typed, setTyped] = useState('');
  const [reason, setReason] = useState('');
  // True once a reduction was saved without a reason. It shows the hint, and lets the next save
  // through.
  const [isReasonWanted, setReasonWanted] = useState(false);
  // Only the key is kept in the state, so that the unit itself can be looked up against the
  // ingredient's current unit.
  const [entryUnitKey, setEntryUnitKey] = useState(() => defaultEntryUnit(material.unit).key);
  // Found anew at each render: if a colleague changes the ingredient's unit meanwhile, 5 kg stay 5 kg.
  const entryUnit = findEntryUnit(material.unit, entryUnitKey);
  // In the ingredient's unit: "5" typed as kg for an ingredient kept in grams gives 5000. Text
  // that can't be read counts as 0 and negative amounts are raised to 0, which hides the preview
  // and disables saving.
  const quantity = Math.max(0, entryQtyToBase(readQuantity(typed, entryUnit.key) ?? 0, entryUnit));

  const save = () => {
    // The first tap may have opened the question for a reason: the second one must not answer it.
    if (isSecondTap()) return;
    const given = reason.trim();
    // A missing reason holds up a reduction once and never an addition. The first save only shows
    // the hint; a later, separate tap saves without a reason.
    if (type === 'reduce' && !given && !isReasonWanted) return setReasonWanted(true);
    // Quantity and unit must go together: both are the ingredient's, not those of the entry field.
    // A blank reason is left out of the request altogether.
    const body: StockAdjustRequest = { quantity, unit: material.unit, type, ...(given && { reason: given }) };
    void write({
      body,
      // After a lost reply the user may try again with another reason: that must not count twice.
      intent: { id: material._id, quantity, type },
      send: (request, key) => adjustStock(material._id, request, key),
      title: t.inventoryFormTitle,
      failed: t.inventorySaveFailed,
      done: t.inventoryStockUpdated,
      onDone: onClose,
    });
  };
  return (
    <BottomSheet
      {...sheet}
      onClose={onClose}
      tabletWidth={440}
      title={formatMsg(t.inventoryAdjustTitle, { name: materialDisplayName(material) })}
      footer={
        <>
          {isReasonWanted && (
            <Text accessibilityLiveRegion="polite" style={styles.wanted}>
              {t.inventoryAdjustReasonHint}
            </Text>
          )}
          {quantity > 0 && <StockPreview material={material} type={type} quantity={quantity} />}
          <FieldRow>
            <Button label={t.close} variant="ghost" disabled={busy} onPress={onClose} />
            <Button label={t.inventoryAdjustSave} loading={busy} disabled={quantity <= 0} onPress={save} />
          </FieldRow>
        </>
      }
    >
      <Segments
        value={type}
        options={[
          { key: 'add', label: '+ Add' },
          { key: 'reduce', label: '− Reduce' },
        ]}
        onChange={setType}
      />
      <EntryUnitChips
        unit={material.unit}
        value={entryUnit.key}
        onChange={({ key }) => setEntryUnitKey(key)}
      />
      <TextField
        label={formatMsg(t.inventoryAdjustQtyLabel, { unit: entryUnit.label.toLowerCase() })}
        value={typed}
        onChangeText={setTyped}
        keyboardType="decimal-pad"
        placeholder="0"
      />
      <TextField
        label={t.inventoryAdjustReasonLabel}
        value={reason}
        onChangeText={(text) => {
          setReason(text);
          // Spaces alone don't count as a reason, so the hint stays. Once real text has removed
          // it, clearing the field makes the next reduction ask again.
          if (text.trim()) setReasonWanted(false);
        }}
        placeholder={t.inventoryAdjustReasonPlaceholder}
      />
    </BottomSheet>
  );
}

const styles = StyleSheet.create({ wanted: { ...Type.label, color: Colors.badge.warning.text } });
