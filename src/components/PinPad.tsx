/*
 * Draws a keypad of four rows and reports each press to the caller. It holds no digits: collecting
 * them, limiting their number and checking them is the caller's part. The digits and Delete are
 * drawn with the same round key, which can also serve for `extraKey`.
 */
import type { ReactNode } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { BorderRadius, Colors, FontWeight, Layout } from '@/theme';
import { Icon } from './Icon';

interface Props {
  onDigit: (digit: string) => void;
  onDelete: () => void;
  /** Stands beside the zero. */
  extraKey?: ReactNode;
  /** Between the rows of keys. */
  gap: number;
}

/**
 * Each string is one row, and its characters become the keys. Zero is missing because it shares
 * the last row with two other keys.
 */
const ROWS = ['123', '456', '789'];

export function PinPad({ onDigit, onDelete, extraKey, gap }: Props) {
  const digitKey = (digit: string) => (
    <PinKey key={digit} label={`Digit ${digit}`} onPress={() => onDigit(digit)} outlined>
      <Text style={styles.digit}>{digit}</Text>
    </PinKey>
  );
  // Three keys of 80 in a width of 300 leave 60, which is 30 between neighbours. Without an
  // `extraKey` an empty box of a key's size takes its place, or the zero would move out of the
  // middle.
  return (
    <View style={{ width: 300, gap }}>
      {ROWS.map((row) => (
        <View key={row} style={styles.row}>
          {[...row].map(digitKey)}
        </View>
      ))}
      <View style={styles.row}>
        {extraKey ?? <View style={styles.key} />}
        {digitKey('0')}
        <PinKey label="Delete" onPress={onDelete}>
          <Icon name="backspace-outline" size={28} />
        </PinKey>
      </View>
    </View>
  );
}

interface KeyProps {
  label: string;
  onPress: () => void;
  outlined?: boolean;
  children: ReactNode;
}

/**
 * The label is what screen readers say, since the content may be just an icon.
 */
export function PinKey({ label, onPress, outlined = false, children }: KeyProps) {
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      onPress={onPress}
      style={({ pressed }) => [
        styles.key,
        outlined && {
          backgroundColor: Colors.surface,
          borderWidth: Layout.divider,
          borderColor: Colors.border,
        },
        pressed && { backgroundColor: Colors.border },
      ]}
    >
      {children}
    </Pressable>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', justifyContent: 'space-between' },
  key: {
    width: 80,
    height: 80,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: BorderRadius.full,
  },
  digit: { fontSize: 30, lineHeight: 36, fontWeight: FontWeight.medium, color: Colors.textPrimary },
});
