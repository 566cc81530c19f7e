/*
 * Collects name, price, quantity and a few options for a manual order line and hands the finished
 * item to the caller. `useCustomItemForm` holds the typed values and their errors, while
 * `CustomItemForm` draws them and runs the submission. Price stays text while it is typed and
 * becomes a number only in `read`, which is also the one place where the input is checked. A
 * preset merely fills in fields, so it can still be edited and must be submitted like any other
 * input.
 */
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { BottomSheet } from '@/components/BottomSheet';
import { ChipRow } from '@/components/ChipRow';
import { DialogButtons } from '@/components/DialogButtons';
import { FilterChip } from '@/components/FilterChip';
import { Icon } from '@/components/Icon';
import { inputsOf } from '@/components/inputsOf';
import { SheetFor, type SheetState } from '@/components/SheetFor';
import { Stepper } from '@/components/Stepper';
import { SwitchRow } from '@/components/SwitchRow';
import { TextField } from '@/components/TextField';
import type { CustomItem } from '@/domain/cart/cartStore';
import { showToastDone } from '@/domain/notifications/toastStore';
import { triggerHaptic } from '@/platform/triggerHaptic';
import { Colors, Space, Type } from '@/theme';

/**
 * The values end up in the item's `category`. The presets and `BLANK` use them as plain strings,
 * so a value renamed here must be renamed there too; the compiler won't notice.
 */
const CATEGORIES = [
  { value: 'add-on', label: 'Add-on' },
  { value: 'service', label: 'Service' },
  { value: 'packaging', label: 'Packaging' },
  { value: 'custom-food', label: 'Custom food' },
  { value: 'adjustment', label: 'Adjustment' },
  { value: 'other', label: 'Other' },
];

/**
 * Prices are text because they go into the price field. "Custom Adjustment" leaves the price
 * empty, so it can't be added until one is typed. Names serve as React keys and must differ.
 */
const PRESETS: readonly [name: string, price: string, category: string][] = [
  ['Extra Cheese', '40', 'add-on'],
  ['Packing Charge', '20', 'packaging'],
  ['Service Charge', '50', 'service'],
  ['Extra Chutney', '15', 'add-on'],
  ['Bottle Deposit', '10', 'adjustment'],
  ['Custom Adjustment', '', 'adjustment'],
];

interface Props {
  visible: boolean;
  onClose: () => void;
  /**
   * Gets a checked item: the name is trimmed and not empty, and the price is a finite number above
   * 0.
   */
  onAdd: (item: CustomItem) => void;
}

/** Adds a line that is not on the menu. */
export const CustomItemBottomSheet = ({ visible, ...props }: Props) => (
  <SheetFor subject={visible}>{(_, sheet) => <CustomItemForm {...props} {...sheet} />}</SheetFor>
);

/**
 * The form's state lives here, below `SheetFor`, and not in the exported component, which holds
 * none.
 */
function CustomItemForm({ onClose, onAdd, ...sheet }: Omit<Props, 'visible'> & SheetState) {
  const form = useCustomItemForm();
  const { fields, errors, change } = form;
  // These helpers tie an input to a field by its name, so every edit goes through `change`.
  const { field, toggle, choice } = inputsOf(fields, change);

  const submit = () => {
    const item = form.read();
    // `read` has already set the messages, so the sheet just stays open with everything typed
    // still in place.
    if (!item) return;
    void triggerHaptic('medium');
    // The item is handed over before the toast says so and before the sheet closes.
    onAdd(item);
    showToastDone({ title: 'Added to order', subtitle: item.name });
    onClose();
  };

  return (
    <BottomSheet
      {...sheet}
      onClose={onClose}
      title="Add custom item"
      subtitle="Create a manual line for this order"
      icon={<Icon name="color-wand-outline" color={Colors.primary} />}
      footer={<DialogButtons label="Add to order" onCancel={onClose} onSubmit={submit} />}
    >
      <Label text="QUICK ADD" />
      <View style={styles.presets}>
        {PRESETS.map(([name, price, category]) => (
          <FilterChip
            key={name}
            label={name}
            active={false}
            onPress={() => form.take({ name, price, category })}
          />
        ))}
      </View>
      <TextField label="Item name *" placeholder="Extra cheese" error={errors.name} {...field('name')} />
      <TextField
        label="Price *"
        placeholder="40"
        keyboardType="decimal-pad"
        trailing={<Text style={[Type.bodyMd, { color: Colors.textSecondary }]}>₹</Text>}
        error={errors.price}
        {...field('price')}
      />
      <View style={styles.quantity}>
        <Label text="Quantity" />
        <Stepper
          value={fields.quantity}
          onDecrease={fields.quantity > 1 ? () => change({ quantity: fields.quantity - 1 }) : undefined}
          onIncrease={() => change({ quantity: fields.quantity + 1 })}
        />
      </View>
      <Label text="Category" />
      <ChipRow accessibilityLabel="Category" options={CATEGORIES} {...choice('category')} />
      <SwitchRow label="Apply taxes" hint="Use menu tax rules when available" {...toggle('applyTaxes')} />
      <TextField label="Notes" placeholder="Special instructions (optional)" multiline {...field('notes')} />
    </BottomSheet>
  );
}

/**
 * For headings and for controls that have no label of their own; `TextField` and `SwitchRow` bring
 * theirs.
 */
function Label({ text }: { text: string }) {
  return <Text style={[Type.label, { color: Colors.textMutedStrong }]}>{text}</Text>;
}

/**
 * Also defines the type of the fields. Quantity starts at 1, and the stepper offers no way to go
 * lower.
 */
const BLANK = { name: '', price: '', quantity: 1, category: 'other', applyTaxes: true, notes: '' };
/**
 * Only name and price can be wrong. An empty string means no error.
 */
const NO_ERRORS = { name: '', price: '' };

/**
 * Keeps what is typed apart from how it is drawn. Errors appear only after a try to submit, not
 * while typing.
 */
function useCustomItemForm() {
  const [fields, setFields] = useState(BLANK);
  const [errors, setErrors] = useState(NO_ERRORS);
  // Merges into the latest state, so two changes in quick succession don't overwrite each other.
  const change = (part: Partial<typeof BLANK>) => setFields((now) => ({ ...now, ...part }));

  return {
    fields,
    errors,
    change,
    // Replaces name, price and category, but leaves quantity, taxes and notes as they were set.
    take(preset: Pick<typeof BLANK, 'name' | 'price' | 'category'>) {
      change(preset);
      // Messages about the former name and price no longer fit the new values.
      setErrors(NO_ERRORS);
    },
    /** Null when something is missing or wrong; the fields then say what. */
    read(): CustomItem | null {
      const name = fields.name.trim();
      // An empty field gives 0 and '12abc' gives NaN; the next line turns both down. '40' gives
      // 40.
      const price = Number(fields.price);
      const isPriced = Number.isFinite(price) && price > 0;
      // Both fields are judged in one go, so staff see all that is wrong at once. It also clears
      // the message of a field that has been corrected.
      setErrors({
        name: name ? '' : 'Item name is required',
        price: isPriced ? '' : 'Enter a valid price greater than 0',
      });
      // The trimmed name, the numeric price and the trimmed notes must come after the spread, or
      // the raw text would win.
      return name && isPriced ? { ...fields, name, price, notes: fields.notes.trim() } : null;
    },
  };
}

const styles = StyleSheet.create({
  presets: { flexDirection: 'row', flexWrap: 'wrap', gap: Space[2] },
  quantity: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
});
