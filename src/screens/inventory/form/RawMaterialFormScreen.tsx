/*
 * Adds an ingredient, or edits the one whose materialId is in the route. The outer component finds
 * the ingredient and waits for it; Form then holds the input, checks it and saves. A new
 * ingredient is sent whole, an existing one with just its changed fields, after a question if the
 * unit becomes a different one. Both ways lead back to the previous screen once saved.
 */
import { useNavigation, useRoute } from '@react-navigation/native';
import { useState } from 'react';
import { Button } from '@/components/Button';
import { ChipRow } from '@/components/ChipRow';
import { EmptyState } from '@/components/EmptyState';
import { FieldRow } from '@/components/FieldRow';
import { Labelled } from '@/components/Labelled';
import { Loaded } from '@/components/Loaded';
import { Page } from '@/components/Page';
import { SwitchRow } from '@/components/SwitchRow';
import { TextField } from '@/components/TextField';
import { useForm } from '@/components/useForm';
import { useWrite } from '@/components/useWrite';
import { createMaterial, updateMaterial } from '@/domain/inventory/changes';
import { useRawMaterials } from '@/domain/inventory/materials';
import { exactStockAmount, readQuantity } from '@/domain/inventory/quantities';
import type { MaterialAccuracy, RawMaterial } from '@/domain/inventory/types';
import { usualUnit } from '@/domain/inventory/units';
import { formatMsg, useTranslation } from '@/i18n';
import { dialogs } from '@/platform/dialogs';
import { userConfirms } from '@/platform/userConfirms';
import type { ScreenRoute } from '@/screens/routes';
import { LibrarySuggestion } from './LibrarySuggestion';
import { changesOf, formOf, newMaterialOf, unitOf } from './materialForm';

export function RawMaterialFormScreen() {
  const { t } = useTranslation();
  // The route may have no params at all; that means a new ingredient, as does a missing
  // materialId.
  const { materialId } = useRoute<ScreenRoute<'RawMaterialForm'>>().params ?? {};
  const materials = useRawMaterials();
  if (!materialId) return <Form />;
  const material = materials.data?.find(({ _id }) => _id === materialId);
  // Tells an ingredient that is gone from a list that is still loading: in both cases Loaded would
  // get undefined data.
  if (materials.data && !material) return <EmptyState embedded title={t.inventorySelectIngredient} />;
  return (
    <Loaded load={{ ...materials, data: material }} loading={t.inventoryLoading} scene="empty-inventory">
      {(known) => <Form material={known} />}
    </Loaded>
  );
}

/**
 * KITCHEN has to remain among the values, as formOf falls back to it when an ingredient has no
 * category.
 */
const CATEGORIES = [
  { value: 'KITCHEN', label: 'KITCHEN' },
  { value: 'GROCERY', label: 'GROCERY' },
  { value: 'READY_TO_SELL', label: 'READY TO SELL' },
];

/**
 * The labels differ from what is saved: "Exact" stands for strict and "Approx" for approximate.
 */
const ACCURACIES: { value: MaterialAccuracy; label: string }[] = [
  { value: 'ignore', label: 'Ignore' },
  { value: 'approximate', label: 'Approx' },
  { value: 'strict', label: 'Exact' },
];

function Form({ material: newest }: { material?: RawMaterial }) {
  // Compare with what the form began with: the query may bring a colleague's changes meanwhile.
  const [material] = useState(newest);
  const { t } = useTranslation();
  const navigation = useNavigation();
  const { busy, write } = useWrite();
  // The starting values come from the ingredient kept above. changed holds the fields that differ
  // from them, which changesOf turns into the body of an update.
  const { form, field, toggle, choice, change, changed } = useForm(() => formOf(material));

  const save = async () => {
    // null stands for text that can't be read as a quantity. unitOf supplies kg if the unit was
    // left empty.
    const minimum = readQuantity(form.minimum, unitOf(form));
    // The first fault wins, in the order name, minimum, opening stock; if all parts are falsy, the
    // form is valid. An empty opening stock passes and is saved as 0, but unreadable text is
    // refused here, because newMaterialOf would quietly turn it into 0 as well.
    const fault =
      (!form.name.trim() && t.inventoryNameRequired) ||
      ((minimum === null || minimum < 0) && t.inventoryThresholdRequired) ||
      (!material &&
        form.openingStock.trim() &&
        readQuantity(form.openingStock, unitOf(form)) === null &&
        t.inventoryOpeningStockRequired);
    if (fault) return dialogs.alert(t.inventoryFormTitle, fault);
    const texts = { title: t.inventoryFormTitle, failed: t.inventorySaveFailed };
    const onDone = () => navigation.goBack();
    // No starting ingredient means creating: the whole form is sent, including the opening stock.
    if (!material) {
      const body = newMaterialOf(form);
      return write({ ...texts, body, send: createMaterial, done: t.inventoryCreated, onDone });
    }
    const changes = changesOf(changed);
    // With nothing changed there is nothing to send, so the form closes without a request or a
    // "saved" message.
    if (Object.keys(changes).length === 0) return onDone();
    // If the unit wasn't edited, changes.unit is undefined; mayRelabel then compares the old unit
    // with itself and agrees without asking. If the user declines, the form stays open with its
    // input.
    if (!(await mayRelabel(material, changes.unit))) return;
    return write({
      ...texts,
      body: changes,
      // Besides the changes, updateMaterial gets the ingredient as it was when the form opened,
      // not the newest one from the query.
      send: (body, key) => updateMaterial(material._id, body, key, material),
      done: t.inventorySaved,
      onDone,
    });
  };

  /** Asks before the unit changes: nothing is converted, so 5 kg in stock or in a recipe would become 5 grams. */
  const mayRelabel = async ({ unit, currentStock = 0 }: RawMaterial, newUnit = unit) => {
    // Two spellings that usualUnit maps to the same unit don't alter what the number means, so
    // they need no question.
    if (usualUnit(unit) === usualUnit(newUnit)) return true;
    // The same number is formatted with the old and the new unit, so the user sees what the stock
    // would turn into.
    const [before, after] = [unit, newUnit].map((one) => exactStockAmount(currentStock, one));
    const question = formatMsg(t.inventoryUnitChangeText, { before: before ?? '', after: after ?? '' });
    const answers = { cancel: t.cancel, confirm: t.inventoryUnitChangeConfirm };
    return userConfirms(t.inventoryUnitChangeTitle, question, answers);
  };

  // The opening stock field is there for a new ingredient alone. changesOf doesn't pass that field
  // on, so an existing ingredient's stock can't be changed through this form.
  return (
    <Page footer={<Button label={t.saveChanges} loading={busy} onPress={() => void save()} />}>
      <TextField
        label={t.inventoryFieldNameEn}
        placeholder="Enter material name"
        maxLength={200}
        {...field('name')}
      />
      <LibrarySuggestion material={material} form={form} onApply={change} />
      <TextField label={t.inventoryFieldNameHi} maxLength={200} {...field('nameHi')} />
      <Labelled label={t.inventoryFieldCategory}>
        <ChipRow
          wrap
          accessibilityLabel={t.inventoryFieldCategory}
          options={CATEGORIES}
          {...choice('category')}
        />
      </Labelled>
      <TextField
        label={t.inventoryFieldUnit}
        placeholder="kg, L, ml, pcs"
        autoCapitalize="none"
        maxLength={40}
        {...field('unit')}
      />
      <FieldRow>
        {!material && (
          <TextField
            label={t.inventoryFieldOpeningStock}
            keyboardType="decimal-pad"
            {...field('openingStock')}
          />
        )}
        <TextField label={t.inventoryFieldMinThreshold} keyboardType="decimal-pad" {...field('minimum')} />
      </FieldRow>
      <SwitchRow label={t.inventoryFieldAutoBlock} {...toggle('allowAutoBlock')} />
      <Labelled label={t.inventoryFieldAccuracy} hint={t.inventoryAccuracyHelper}>
        <ChipRow
          wrap
          accessibilityLabel={t.inventoryFieldAccuracy}
          options={ACCURACIES}
          {...choice('accuracy')}
        />
      </Labelled>
    </Page>
  );
}
