import { type ComponentProps, type ReactNode, useId } from 'react';
import { StyleSheet, TextInput, View } from 'react-native';
import { Colors, FontSize, Frame, FramedInput, Layout, Space } from '@/theme';
import { Labelled } from './Labelled';
import { useFocused } from './useFocused';

interface Props extends Omit<ComponentProps<typeof TextInput>, 'style' | 'accessibilityLabel'> {
  label: string;
  hint?: string;
  /** Replaces the hint and marks the field. */
  error?: string | null;
  /** Shown inside the field at its end: a unit, or a button. */
  trailing?: ReactNode;
}

/** A text field with its label above it. Everything that a `TextInput` takes is passed on. */
export function TextField({ label, hint, error, trailing, multiline, editable = true, ...input }: Props) {
  const labelId = useId();
  const { isFocused, listeners } = useFocused(input);
  const border = error ? Colors.error : isFocused ? Colors.primary : Colors.borderStrong;
  return (
    <Labelled label={label} labelId={labelId} hint={hint} error={error}>
      <View
        style={[
          styles.frame,
          { borderColor: border, backgroundColor: editable ? Colors.surface : Colors.surfaceMuted },
        ]}
      >
        <TextInput
          placeholderTextColor={Colors.textHint}
          {...input}
          multiline={multiline}
          editable={editable}
          accessibilityLabel={label}
          // Android's screen reader reads a filled field's text instead of its `accessibilityLabel`. With this it
          // reads the label too, after the text.
          aria-labelledby={labelId}
          accessibilityHint={error || hint}
          aria-invalid={Boolean(error)}
          {...listeners}
          style={[styles.input, multiline && styles.multiline]}
        />
        {trailing}
      </View>
    </Labelled>
  );
}

const styles = StyleSheet.create({
  frame: {
    ...Frame.md,
    flexDirection: 'row',
    alignItems: 'center',
    gap: Space[2],
    minHeight: Layout.inputHeight,
    paddingHorizontal: Space[4],
  },
  input: { ...FramedInput, minHeight: Layout.inputHeight - 2 * Layout.divider, fontSize: FontSize.lg },
  multiline: { minHeight: 96, paddingVertical: Space[3], textAlignVertical: 'top' },
});
