import { ActivityIndicator, Pressable, StyleSheet, Text, View } from 'react-native';
import { Colors, FontWeight, IconSize, Space, Type } from '@/theme';
import { Icon, type IconName } from './Icon';

interface Props {
  label: string;
  /** Shown in place of the label, which screen readers still read. */
  icon?: IconName;
  disabled?: boolean;
  /** Shows a spinner and takes no presses. */
  loading?: boolean;
  onPress: () => void;
}

export function HeaderButton({ label, icon, disabled = false, loading = false, onPress }: Props) {
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      aria-busy={loading}
      disabled={disabled || loading}
      onPress={onPress}
      style={({ pressed }) => [styles.button, (pressed || disabled) && styles.faint]}
    >
      <View style={loading && styles.hidden}>
        {icon ? (
          <Icon name={icon} size={IconSize.md} color={Colors.primary} />
        ) : (
          <Text style={styles.label}>{label}</Text>
        )}
      </View>
      {loading && <ActivityIndicator size="small" color={Colors.primary} style={StyleSheet.absoluteFill} />}
    </Pressable>
  );
}

const styles = StyleSheet.create({
  button: {
    minWidth: 44,
    minHeight: 44,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: Space[2],
  },
  label: { ...Type.bodyMd, fontWeight: FontWeight.bold, color: Colors.primary },
  hidden: { opacity: 0 },
  faint: { opacity: 0.45 },
});
