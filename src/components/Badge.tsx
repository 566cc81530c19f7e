/*
 * Turns a label and a variant into a coloured pill. Both props are strings, so `memo` can compare
 * them by value and skip drawing when neither has changed.
 */
import { memo } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Colors } from '@/theme';

interface Props {
  label: string;
  variant?: 'success' | 'warning' | 'danger' | 'neutral' | 'info' | 'primary';
}

/** A small pill in capitals, drawn on every row of long lists. */
export const Badge = memo(function Badge({ label, variant = 'neutral' }: Props) {
  const text = label.trim().toUpperCase();
  // A label of nothing but spaces is empty after the trim and draws nothing, rather than a pill
  // without text.
  if (!text) return null;
  // Each entry has the shape `bg` and `text`. 'danger' takes the theme's `error` colours, and
  // 'primary' is put together here.
  const look = {
    success: Colors.badge.success,
    warning: Colors.badge.warning,
    danger: Colors.badge.error,
    neutral: Colors.badge.neutral,
    info: Colors.badge.info,
    primary: { bg: Colors.primarySubtle, text: Colors.primary },
  }[variant];
  return (
    <View style={[styles.pill, { backgroundColor: look.bg }]}>
      <Text numberOfLines={1} style={[styles.text, { color: look.text }]}>
        {text}
      </Text>
    </View>
  );
});

const styles = StyleSheet.create({
  pill: {
    maxWidth: '100%',
    paddingHorizontal: 8,
    paddingVertical: 3,
    borderRadius: 6,
  },
  text: { fontSize: 10, fontWeight: '800', letterSpacing: 0.4 },
});
