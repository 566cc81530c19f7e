import { StyleSheet, View } from 'react-native';
import { Space } from '@/theme';
import { FilterChip } from './FilterChip';

interface Props<Value extends string | number> {
  options: readonly { value: Value; label: string }[];
  /** All chosen options. A value that is not among the options stays chosen. */
  value: readonly Value[];
  onChange: (value: Value[]) => void;
  /** What is being chosen, for screen readers. */
  accessibilityLabel?: string;
}

/** A choice of any number of options, such as a record's tags. For a choice of one take `ChipRow`. */
export function ChipSet<Value extends string | number>({
  options,
  value: chosen,
  onChange,
  accessibilityLabel,
}: Props<Value>) {
  return (
    <View role="group" aria-label={accessibilityLabel} style={styles.chips}>
      {options.map(({ value, label }) => {
        const isChosen = chosen.includes(value);
        return (
          <FilterChip
            key={value}
            label={label}
            active={isChosen}
            onPress={() => onChange(isChosen ? chosen.filter((one) => one !== value) : [...chosen, value])}
          />
        );
      })}
    </View>
  );
}

const styles = StyleSheet.create({
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: Space[2], paddingVertical: Space[1] },
});
