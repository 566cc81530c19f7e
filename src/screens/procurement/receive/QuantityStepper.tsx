/*
 * Lets the user set a quantity by typing or with a minus and a plus button. The text in value
 * belongs to the parent; the number is read from it anew on each render, and the only state kept
 * here is the focus. Typed text and button steps take different paths, typedReceiveQty and
 * clampReceiveQty, but both get the same max and end in onChange as text.
 */
import { useState } from 'react';
import { Pressable, StyleSheet, Text, TextInput, View } from 'react-native';
import { Icon, type IconName } from '@/components/Icon';
import { exactNumber } from '@/domain/inventory/quantities';
import {
  clampReceiveQty,
  fmtReceiveQty,
  qtyStepForUnit,
  receivedNow,
  typedReceiveQty,
} from '@/domain/procurement/arrivingGoods';
import { readAmount } from '@/domain/procurement/billForm';
import { BorderRadius, Box, Colors, FontWeight, IconSize, NoOutline, Space, Type } from '@/theme';

interface Props {
  /** For screen readers. */
  label: string;
  /** As typed. */
  value: string;
  /** What is still open. */
  max: number;
  /**
   * Needed for reading the text, for the size of a step and for the caption, so it has to be the
   * unit in which value and max are given.
   */
  unit: string;
  /**
   * Receives text, not a number, and an empty string when the buttons go down to zero.
   */
  onChange: (value: string) => void;
}

export function QuantityStepper({ label, value, max, unit, onChange }: Props) {
  const [isFocused, setFocused] = useState(false);
  // The number that the buttons start from and that the caption repeats, so the user can compare
  // it with the typed text.
  const quantity = receivedNow({ receivedQty: value, unit });
  // Null means that the text cannot be read as an amount. This marks the field for the eye and for
  // screen readers, but blocks nothing by itself.
  const isWrong = readAmount(value, unit) === null;
  // An error outranks the focus, so the red border stays while the user is correcting the text.
  const border = isWrong ? Colors.error : isFocused ? Colors.primary : Colors.borderStrong;
  const stepBy = (count: number) => {
    // If the step is 1 and max is 10, plus turns 3 into 4 and minus turns it into 2. Clamping
    // matters when less than a whole step is left.
    const next = clampReceiveQty(quantity + count * qtyStepForUnit(unit, max), max);
    // Zero is written as an empty text, which lets the placeholder "0" show. exactNumber formats
    // the rest, as the field needs text that can be read back.
    onChange(next > 0 ? exactNumber(next) : '');
  };
  return (
    <View style={styles.stepper}>
      <StepButton
        icon="remove"
        label="Decrease quantity"
        disabled={quantity <= 0}
        onPress={() => stepBy(-1)}
      />
      <View style={[styles.box, { borderColor: border }]}>
        <TextInput
          accessibilityLabel={label}
          aria-invalid={isWrong}
          placeholder="0"
          placeholderTextColor={Colors.textHint}
          keyboardType="decimal-pad"
          selectTextOnFocus
          maxLength={12}
          value={value}
          onChangeText={(text) => onChange(typedReceiveQty(text, max, unit))}
          onFocus={() => setFocused(true)}
          onBlur={() => setFocused(false)}
          style={styles.input}
        />
        <Text style={styles.caption}>{fmtReceiveQty(quantity, unit)}</Text>
      </View>
      <StepButton icon="add" label="Increase quantity" disabled={quantity >= max} onPress={() => stepBy(1)} />
    </View>
  );
}

interface ButtonProps {
  icon: IconName;
  label: string;
  disabled: boolean;
  onPress: () => void;
}

/**
 * Stands outside QuantityStepper so that its identity survives a render; defined inside, the
 * buttons would be mounted anew with each change.
 */
const StepButton = ({ icon, label, disabled, onPress }: ButtonProps) => (
  <Pressable
    accessibilityRole="button"
    accessibilityLabel={label}
    disabled={disabled}
    onPress={onPress}
    style={({ pressed }) => [styles.button, pressed && styles.pressed, disabled && styles.disabled]}
  >
    <Icon name={icon} size={IconSize.md} color={Colors.primary} />
  </Pressable>
);

/**
 * Both buttons keep a width of 52 and the box takes the rest. The input's minWidth of 0 lets it
 * become narrower than its natural width in a tight row.
 */
const styles = StyleSheet.create({
  stepper: { flexDirection: 'row', gap: Space[2] },
  button: {
    width: 52,
    minHeight: 52,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: BorderRadius.md,
    backgroundColor: Colors.primarySubtle,
  },
  pressed: { opacity: 0.6 },
  disabled: { opacity: 0.4 },
  box: { ...Box.md, flex: 1, minHeight: 52, justifyContent: 'center', paddingVertical: Space[0.5] },
  input: {
    ...Type.bodyLg,
    ...NoOutline,
    minWidth: 0,
    padding: 0,
    textAlign: 'center',
    fontWeight: FontWeight.bold,
    color: Colors.textPrimary,
  },
  caption: { ...Type.caption, textAlign: 'center', color: Colors.textSecondary },
});
