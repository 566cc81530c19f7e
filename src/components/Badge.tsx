import { memo } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useThemeColors } from '@/theme';

interface Props {
  label: string;
  variant?: 'success' | 'warning' | 'danger' | 'neutral' | 'info' | 'primary';
}

/** A small pill in capitals, drawn on every row of long lists. */
export const Badge = memo(function Badge({ label, variant = 'neutral' }: Props) {
  const { badge, primary, primarySubtle } = useThemeColors();
  const text = label.trim().toUpperCase();
  if (!text) return null;
  const look = {
    success: badge.success,
    warning: badge.warning,
    danger: badge.error,
    neutral: badge.neutral,
    info: badge.info,
    primary: { bg: primarySubtle, text: primary },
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
    alignSelf: 'flex-start',
    maxWidth: '100%',
    paddingHorizontal: 8,
    paddingVertical: 3,
    borderRadius: 6,
  },
  text: { fontSize: 10, fontWeight: '800', letterSpacing: 0.4 },
});
