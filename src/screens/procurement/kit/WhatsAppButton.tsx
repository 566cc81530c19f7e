/*
 * A button with the WhatsApp logo that starts whatever `onPress` does and shows a spinner in place
 * of the logo while `loading` is set. It sends nothing itself.
 */
import type { ComponentProps } from 'react';
import { ActivityIndicator, Pressable, StyleSheet, Text, View } from 'react-native';
import { Icon } from '@/components/Icon';
import { inventoryActionStyles } from '@/screens/inventory/kit/inventoryActionStyles';
import { BorderRadius, Colors, IconSize, Layout, Space } from '@/theme';

/**
 * `accessibilityLabel` is for when the visible label says too little on its own; otherwise `label`
 * is read out.
 */
interface Props extends Pick<ComponentProps<typeof Pressable>, 'accessibilityLabel'> {
  label: string;
  loading?: boolean;
  disabled?: boolean;
  onPress: () => void;
}

/**
 * `named` is spread after the default label so that it can replace it. Loading blocks presses just
 * as `disabled` does, so a caller need not set both.
 */
export function WhatsAppButton({ label, loading = false, disabled = false, onPress, ...named }: Props) {
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      {...named}
      aria-busy={loading}
      disabled={disabled || loading}
      onPress={onPress}
      style={({ pressed }) => [
        inventoryActionStyles.whatsApp,
        styles.button,
        (pressed || disabled || loading) && styles.faint,
      ]}
    >
      {loading ? (
        <ActivityIndicator size="small" color={Colors.textInverse} />
      ) : (
        <Icon name="logo-whatsapp" size={IconSize.sm} color={Colors.textInverse} />
      )}
      <View style={styles.label}>
        <Text style={inventoryActionStyles.whatsAppTxt}>{label}</Text>
      </View>
    </Pressable>
  );
}

/**
 * `flexShrink` on the label lets a long text wrap inside the button instead of pushing past its
 * edge.
 */
const styles = StyleSheet.create({
  button: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: Space[2],
    minHeight: Layout.minTapTarget,
    paddingHorizontal: Space[4],
    borderRadius: BorderRadius.md,
  },
  label: { flexShrink: 1 },
  faint: { opacity: 0.55 },
});
