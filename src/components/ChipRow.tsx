import { ScrollView, StyleSheet, View } from 'react-native';
import { Space } from '@/theme';
import { FilterChip } from './FilterChip';

interface Props<Value extends string | number> {
  options: readonly { value: Value; label: string; count?: number; tone?: 'warning' }[];
  /** The chosen option. A value that is not among the options marks none. */
  value: Value | null;
  onChange: (value: Value) => void;
  /** What is being chosen, for screen readers. */
  accessibilityLabel?: string;
  /** Chips go on in the next line instead of scrolling sideways: for a choice in a form. */
  wrap?: boolean;
  disabled?: boolean;
}

/** A choice of one out of a few options. */
export function ChipRow<Value extends string | number>({
  options,
  value,
  onChange,
  accessibilityLabel,
  wrap = false,
  disabled,
}: Props<Value>) {
  const chips = options.map((option) => (
    <FilterChip
      key={option.value}
      label={option.label}
      count={option.count}
      tone={option.tone}
      active={option.value === value}
      disabled={disabled}
      onPress={() => onChange(option.value)}
    />
  ));
  if (wrap)
    return (
      <View role="group" aria-label={accessibilityLabel} style={[styles.chips, styles.wrap]}>
        {chips}
      </View>
    );
  return (
    <ScrollView
      horizontal
      role="group"
      aria-label={accessibilityLabel}
      showsHorizontalScrollIndicator={false}
      keyboardShouldPersistTaps="handled"
      style={styles.scroll}
      contentContainerStyle={styles.chips}
    >
      {chips}
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  // By default a scroll view takes all the height that its column has left.
  scroll: { flexGrow: 0, flexShrink: 0 },
  chips: { flexDirection: 'row', gap: Space[2], paddingVertical: Space[1] },
  wrap: { flexWrap: 'wrap' },
});
