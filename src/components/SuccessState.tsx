import { Animated, Pressable, type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { useThemeColors } from '@/theme';
import { Icon } from './Icon';
import { useSuccessPop } from './illustrations';

interface Props {
  title: string;
  subtitle?: string;
  onDismiss?: () => void;
  style?: StyleProp<ViewStyle>;
}

export function SuccessState({ title, subtitle, onDismiss, style }: Props) {
  const colors = useThemeColors();
  const pop = useSuccessPop();
  return (
    <View role="group" accessibilityLabel={title} style={[styles.state, style]}>
      <Animated.View style={[styles.ring, { backgroundColor: colors.successBg }, pop]}>
        <Icon name="checkmark-circle" size={48} color={colors.success} />
      </Animated.View>
      <Text style={[styles.title, { color: colors.textPrimary }]}>{title}</Text>
      {subtitle ? <Text style={[styles.subtitle, { color: colors.textSecondary }]}>{subtitle}</Text> : null}
      {onDismiss && (
        <Pressable
          accessibilityRole="button"
          onPress={onDismiss}
          hitSlop={4}
          style={({ pressed }) => [
            styles.button,
            { backgroundColor: pressed ? colors.primaryPressed : colors.primary },
          ]}
        >
          <Text style={[styles.label, { color: colors.textInverse }]}>Done</Text>
        </Pressable>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  state: { alignItems: 'center', justifyContent: 'center', padding: 28, gap: 10 },
  ring: { width: 72, height: 72, borderRadius: 36, alignItems: 'center', justifyContent: 'center' },
  title: { fontSize: 18, fontWeight: '800', textAlign: 'center' },
  subtitle: { fontSize: 14, lineHeight: 20, textAlign: 'center' },
  button: { marginTop: 8, paddingVertical: 10, paddingHorizontal: 20, borderRadius: 10 },
  label: { fontSize: 14, lineHeight: 20, fontWeight: '800', textAlign: 'center' },
});
