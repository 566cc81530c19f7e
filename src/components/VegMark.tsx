/*
 * Draws a small coloured mark and gives it a spoken label, so that the meaning doesn't rest on
 * colour alone. The value picks label and colour from a table, and the shape is chosen separately
 * in the markup.
 */
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { Colors } from '@/theme';

interface Props {
  /** "veg" or "nonveg". Anything else shows the grey mark for "not set". */
  veg: string;
  size?: number;
  style?: StyleProp<ViewStyle>;
}

const LOOKS = {
  veg: { label: 'Vegetarian', color: '#15803d' },
  nonveg: { label: 'Non-vegetarian', color: '#b91c1c' },
};
const UNKNOWN = { label: 'Veg / non-veg not set', color: '#9ca3af' };

/** The square mark that food must carry in India: a green dot, or a red triangle. */
export function VegMark({ veg, size = 16, style }: Props) {
  // The cast only satisfies the compiler, since `veg` can be any string. A value such as "egg"
  // finds no entry, falls back to the grey look and is drawn as a square with sharp corners.
  const { label, color } = LOOKS[veg as keyof typeof LOOKS] ?? UNKNOWN;
  // At size 16 this is 7: a dot 7 wide, or a triangle 7 high and 9 wide, because each side border
  // is 7 / 2 + 1 = 4.5.
  const inner = Math.round(size * 0.45);
  return (
    <View
      accessible
      accessibilityRole="image"
      accessibilityLabel={label}
      style={[styles.square, { width: size, height: size, borderColor: color }, style]}
    >
      {veg === 'nonveg' ? (
        <View
          style={{
            borderBottomColor: color,
            borderBottomWidth: inner,
            borderLeftColor: 'transparent',
            borderLeftWidth: inner / 2 + 1,
            borderRightColor: 'transparent',
            borderRightWidth: inner / 2 + 1,
          }}
        />
      ) : (
        <View
          style={{
            width: inner,
            height: inner,
            backgroundColor: color,
            borderRadius: veg === 'veg' ? inner : 0,
          }}
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  square: {
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: Colors.surface,
    borderWidth: 2,
    borderRadius: 3,
  },
});
