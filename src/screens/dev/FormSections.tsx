/*
 * Renders gallery sections for form pieces, for switches that save and for sheets opened on a
 * record. The sections hold their state separately, so what is typed or switched in one does not
 * reach another. In the sheet section a press stores a record, SheetFor hands that record and its
 * sheet state to DishSheet, and closing puts null back. Saving a switch is a pause that ends in
 * success or in an error.
 */
import { useState } from 'react';
import { Text, View } from 'react-native';
import { BottomSheet } from '@/components/BottomSheet';
import { Button } from '@/components/Button';
import { ChipSet } from '@/components/ChipSet';
import { FieldRow } from '@/components/FieldRow';
import { FormSection } from '@/components/FormSection';
import { Labelled } from '@/components/Labelled';
import { RowGroup } from '@/components/RowGroup';
import { SavingSwitchRow } from '@/components/SavingSwitchRow';
import { SheetFor, type SheetState } from '@/components/SheetFor';
import { Stepper } from '@/components/Stepper';
import { TextField } from '@/components/TextField';
import { useForm } from '@/components/useForm';
import { useNow } from '@/components/useNow';
import { useTranslation } from '@/i18n';
import { Colors, Type } from '@/theme';
import { pause } from '@/utils/pause';
import { formatClockDuration } from '@/utils/timeFormatter';
import { Section, sectionStyles } from './Section';

export function FormPieces() {
  const { t } = useTranslation();
  // copies cannot go below 1, because the Stepper gets no decrease handler there. Upwards there is
  // no limit, just an error from 4 on: starting at 2, two increases bring it up.
  const { form, field, choice, change } = useForm({ price: '120', priority: '', tags: [1, 3], copies: 2 });
  // A label's position is its chip value, so reordering this array changes which chips the initial
  // [1, 3] stands for: now t.stockDeductionTitle and t.nonVeg.
  const tags = [t.inStock, t.stockDeductionTitle, t.veg, t.nonVeg, t.uncategorized, t.paused];
  return (
    <Section title="Forms">
      <FormSection title={t.menuBasicsSection}>
        <FieldRow>
          <TextField label={t.itemPrice} keyboardType="decimal-pad" {...field('price')} />
          <TextField label={t.menuDisplayPriority} {...field('priority')} error={t.invalidPrice} />
        </FieldRow>
        <FieldRow>
          <Button variant="secondary" label={t.cancel} />
          <Button variant="secondary" label={t.stockDeductionTitle} />
          <Button variant="secondary" label={t.saveChanges} />
        </FieldRow>
        <Labelled label={t.diet} hint={t.stockDeductionSub}>
          <ChipSet
            accessibilityLabel={t.diet}
            options={tags.map((label, value) => ({ value, label }))}
            {...choice('tags')}
          />
        </Labelled>
        <Labelled label={t.menuDisplayPriority} error={form.copies > 3 ? t.invalidPrice : null}>
          <Stepper
            value={form.copies}
            onDecrease={form.copies > 1 ? () => change({ copies: form.copies - 1 }) : undefined}
            onIncrease={() => change({ copies: form.copies + 1 })}
          />
        </Labelled>
      </FormSection>
    </Section>
  );
}

/** Switches whose stand-in server takes the change at first and refuses it after a while. */
export function SavingSwitches() {
  const { t } = useTranslation();
  const [on, setOn] = useState({ kept: true, refused: false });
  // Shows the new value at once, then settles after the pause. The promise is what SavingSwitchRow
  // receives, so a refusal must reach it as a rejection.
  const save = async (name: keyof typeof on, isOn: boolean) => {
    // Merging into the latest state matters because both switches can be saving at once; spreading
    // the value from this render could bring back an old setting of the other switch.
    setOn((before) => ({ ...before, [name]: isOn }));
    await pause(1_000);
    if (name === 'kept') return;
    // Undoes the change before throwing, since nothing after the throw runs: asking for true shows
    // true for a second, then false.
    setOn((before) => ({ ...before, refused: !isOn }));
    throw new Error(t.saveFailed);
  };
  const texts = { title: t.settings, failed: t.saveFailed };
  return (
    <Section title="Switches that save">
      <RowGroup>
        <SavingSwitchRow
          {...texts}
          label={t.stockDeductionTitle}
          hint={t.stockDeductionSub}
          value={on.kept}
          save={(isOn) => save('kept', isOn)}
          done={(isOn) => (isOn ? t.active : t.paused)}
        />
        <SavingSwitchRow
          {...texts}
          label={t.saveFailed}
          value={on.refused}
          save={(isOn) => save('refused', isOn)}
        />
      </RowGroup>
    </Section>
  );
}

interface Dish {
  _id: string;
  name: string;
}

export function SheetsAboutRecords() {
  const { t } = useTranslation();
  // The record doubles as the open flag: null means that there is no sheet to show.
  const [dish, setDish] = useState<Dish | null>(null);
  // Date.now is passed, not called, so React uses it for the first value and later renders keep
  // it. The difference from now is then the time since mounting.
  const since = useState(Date.now)[0];
  const now = useNow(1_000);
  return (
    <Section title="A sheet for each record">
      <View style={sectionStyles.wrap}>
        {['Masala Dosa', 'पनीर टिक्का मसाला'].map((name) => (
          <Button
            key={name}
            size="sm"
            variant="ghost"
            label={name}
            onPress={() => setDish({ _id: name, name })}
          />
        ))}
        <Text style={[Type.caption, { color: Colors.textSecondary }]}>
          {formatClockDuration(now - since)}
        </Text>
      </View>
      <SheetFor subject={dish}>
        {(shown, sheet) => <DishSheet {...sheet} dish={shown} onClose={() => setDish(null)} />}
      </SheetFor>
      <Text style={[Type.caption, { color: Colors.textSecondary }]}>{t.menuItemDetails}</Text>
    </Section>
  );
}

/**
 * The sheet state is spread before onClose and title, so those two win over keys of the same name.
 * The title reads the record and not the form, so it stays put while the name is typed.
 */
function DishSheet({ dish, onClose, ...sheet }: SheetState & { dish: Dish; onClose: () => void }) {
  const { t } = useTranslation();
  const { field } = useForm({ name: dish.name });
  return (
    <BottomSheet
      {...sheet}
      onClose={onClose}
      title={dish.name}
      footer={<Button fullWidth label={t.saveChanges} onPress={onClose} />}
    >
      <TextField label={t.itemName} {...field('name')} />
    </BottomSheet>
  );
}
