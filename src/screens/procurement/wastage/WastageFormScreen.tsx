/*
 * Records waste as a 'reduce' adjustment of one ingredient's stock. The form state holds the
 * ingredient id, the quantity as typed, the reason and a note; the picker further down only
 * reports an id back to it. Pressing the header button checks that state, builds the request and
 * sends it through the write hook, which goes back to the previous screen once the write is done.
 * The fields wait for the ingredient list.
 */
import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { ChipRow } from '@/components/ChipRow';
import { Labelled } from '@/components/Labelled';
import { Loaded } from '@/components/Loaded';
import { Page } from '@/components/Page';
import { Row } from '@/components/Row';
import { RowGroup } from '@/components/RowGroup';
import { SearchField } from '@/components/SearchField';
import { TextField } from '@/components/TextField';
import { useForm } from '@/components/useForm';
import { useWrite } from '@/components/useWrite';
import { adjustStock } from '@/domain/inventory/changes';
import { findMaterials } from '@/domain/inventory/findMaterials';
import { useRawMaterials } from '@/domain/inventory/materials';
import { exactNumber, readQuantity } from '@/domain/inventory/quantities';
import { materialDisplayName } from '@/domain/inventory/stockRules';
import type { RawMaterial, StockAdjustRequest } from '@/domain/inventory/types';
import { useTranslation } from '@/i18n';
import { dialogs } from '@/platform/dialogs';
import { isSecondTap } from '@/platform/secondTap';
import { NoMaterials } from '@/screens/inventory/kit/IngredientPicker';
import { useFormHeader } from '@/screens/inventory/kit/useFormHeader';
import { reasonText, WASTAGE_REASONS, type WastageReason } from './reasons';

const REASONS = WASTAGE_REASONS.map((reason) => ({ value: reason, label: reason }));

export function WastageFormScreen() {
  const { t } = useTranslation();
  const navigation = useNavigation();
  const { busy, write } = useWrite();
  const materials = useRawMaterials();
  const { form, field, choice, change } = useForm({
    materialId: '',
    quantity: '',
    reason: 'Kitchen waste' as WastageReason,
    note: '',
  });

  // Reads the form at the moment of the press. It stops at the first fault with an alert and sends
  // nothing.
  const save = () => {
    const { materialId } = form;
    // The unit is looked up before the quantity because readQuantity takes it along with the typed
    // text.
    const unit = materials.data?.find(({ _id }) => _id === materialId)?.unit;
    // Text that gives no quantity becomes 0, which the check below refuses.
    const quantity = readQuantity(form.quantity, unit) ?? 0;
    // The ingredient is checked first: with both missing, only wastageMaterialRequired is shown.
    const fault = (!materialId && t.wastageMaterialRequired) || (quantity <= 0 && t.wastageQtyRequired);
    if (fault) return void dialogs.alert(t.menuAlertTitle, fault);
    const request: StockAdjustRequest = {
      quantity,
      unit,
      type: 'reduce',
      reason: reasonText(form.reason, form.note),
    };
    // The body carries reason and note, the intent doesn't. 2 kg of paneer saved as 'Kitchen
    // waste' and tried again as 'Expired' is therefore one intent and keeps its key; another
    // quantity or ingredient makes a new one.
    void write({
      body: { materialId, request },
      // After a lost reply the user may try again with another reason: that must not count the waste twice.
      intent: { materialId, quantity },
      send: (body, key) => adjustStock(body.materialId, body.request, key),
      title: t.menuAlertTitle,
      failed: t.wastageSaveFailed,
      done: t.wastageRecorded,
      onDone: () => navigation.goBack(),
    });
  };
  useFormHeader(t.wastageRecordTitle, { loading: busy, onPress: save });
  return (
    <Loaded load={materials} loading={t.inventoryLoading}>
      {(known) => (
        <Page>
          <Labelled label={t.wastageIngredientLabel}>
            {known.length > 0 ? (
              <MaterialChoice
                materials={known}
                chosenId={form.materialId}
                onChoose={(materialId) => change({ materialId })}
              />
            ) : (
              <NoMaterials />
            )}
          </Labelled>
          <TextField
            label={t.wastageQtyLabel}
            placeholder="0"
            keyboardType="decimal-pad"
            maxLength={20}
            {...field('quantity')}
          />
          <Labelled label={t.wastageReasonLabel}>
            <ChipRow wrap accessibilityLabel={t.wastageReasonLabel} options={REASONS} {...choice('reason')} />
          </Labelled>
          <TextField
            label={t.inventoryAdjustReasonLabel}
            placeholder={t.inventoryAdjustReasonPlaceholder}
            maxLength={200}
            {...field('note')}
          />
        </Page>
      )}
    </Loaded>
  );
}

interface ChoiceProps {
  materials: readonly RawMaterial[];
  chosenId: string;
  /** With '' nothing is chosen any more. */
  onChoose: (materialId: string) => void;
}

const MOST_OFFERED = 8;

/**
 * Has two faces. With a chosen ingredient it shows that one row, and a tap on it clears the
 * choice; otherwise it shows the search and its matches. The parent owns the choice, and only the
 * search text lives here.
 */
function MaterialChoice({ materials, chosenId, onChoose }: ChoiceProps) {
  const { t } = useTranslation();
  const [search, setSearch] = useState('');
  // An id that isn't in the list finds nothing, so the search is shown as if nothing were chosen.
  const chosen = materials.find(({ _id }) => _id === chosenId);
  const choose = (id: string) => {
    // The chosen ingredient comes up under the finger: the second tap of a double tap would undo the choice.
    if (isSecondTap()) return;
    onChoose(id);
    setSearch('');
  };
  if (chosen) {
    const { unit, currentStock = 0 } = chosen;
    return (
      <RowGroup>
        <Row
          label={materialDisplayName(chosen)}
          hint={`${unit} · ${exactNumber(currentStock)} in stock`}
          onPress={() => choose('')}
        />
      </RowGroup>
    );
  }
  // A blank search offers nothing rather than the whole list. With 20 matches the first 8 are
  // shown, and the user has to type more to reach the others.
  const found = search.trim() ? findMaterials(materials, search).slice(0, MOST_OFFERED) : [];
  return (
    <>
      <SearchField value={search} onChangeText={setSearch} placeholder={t.inventorySearchPlaceholder} />
      <RowGroup>
        {found.map((material) => (
          <Row
            key={material._id}
            label={materialDisplayName(material)}
            onPress={() => choose(material._id)}
          />
        ))}
      </RowGroup>
    </>
  );
}
