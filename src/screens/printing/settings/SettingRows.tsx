/*
 * Draws a row for one setting of this device: a switch for a boolean, chips for a number. The
 * caller passes just the setting's name. The hooks in posSettings turn it into the current value
 * and its setter, so a change goes to the store and comes back as the new value.
 */
import { StyleSheet, Text, View } from 'react-native';
import { ChipRow } from '@/components/ChipRow';
import { SwitchRow } from '@/components/SwitchRow';
import { Colors, FontWeight, Layout, Space, Type } from '@/theme';
import { type NumberName, type SwitchName, useNumber, useSwitch } from './posSettings';

interface SwitchProps {
  name: SwitchName;
  label: string;
  hint?: string;
  disabled?: boolean;
  /** Set it on the switch on which the other settings of its card depend. */
  primary?: boolean;
}

/** A setting of this device that is on or off. */
export function SettingSwitch({ name, primary = false, ...row }: SwitchProps) {
  // `row` holds what is left of the props: label, hint and disabled go on to the switch row as
  // they are.
  const [value, setValue] = useSwitch(name);
  const content = <SwitchRow {...row} value={value} onValueChange={setValue} />;
  return primary ? <View style={styles.primary}>{content}</View> : content;
}

interface ChoiceProps {
  name: NumberName;
  label: string;
  hint?: string;
  values: readonly number[];
  /**
   * Put straight behind the number, so a space has to be part of it: 3 with " min" reads "3 min".
   */
  unit?: string;
  disabled?: boolean;
}

/** A setting of this device that is one of a few numbers. */
export function SettingChoice({ name, label, hint, values, unit = '', disabled = false }: ChoiceProps) {
  const [value, setValue] = useNumber(name);
  return (
    <View style={styles.choice}>
      <View style={disabled && styles.faint}>
        <Text style={styles.label}>{label}</Text>
        {hint ? <Text style={styles.hint}>{hint}</Text> : null}
      </View>
      <ChipRow
        wrap
        accessibilityLabel={label}
        options={values.map((number) => ({ value: number, label: `${number}${unit}` }))}
        value={value}
        onChange={setValue}
        disabled={disabled}
      />
    </View>
  );
}

/**
 * In `primary` the negative margin cancels the card's padding, so the tint reaches the card's
 * edges, and the equal padding puts the content back in line.
 */
const styles = StyleSheet.create({
  primary: {
    marginHorizontal: -Layout.cardPadding,
    paddingHorizontal: Layout.cardPadding,
    backgroundColor: Colors.surfaceMuted,
  },
  choice: { gap: Space[1], paddingVertical: Space[2.5] },
  label: { ...Type.bodyMd, color: Colors.textPrimary },
  hint: { ...Type.label, fontWeight: FontWeight.regular, color: Colors.textSecondary },
  faint: { opacity: 0.5 },
});
