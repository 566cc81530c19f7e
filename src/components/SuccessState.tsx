/*
 * Shows a tick in a ring with a title and, where given, a subtitle and a Done button. The animated
 * style from `useSuccessPop` goes on the ring alone. Nothing here hides the state: Done calls
 * `onDismiss`, and the caller has to take the component away.
 */
import { Animated, Pressable, type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { Colors } from '@/theme';
import { Icon } from './Icon';
import { useSuccessPop } from './illustrations';

interface Props {
  title: string;
  subtitle?: string;
  /**
   * Without it there is no Done button.
   */
  onDismiss?: () => void;
  /**
   * Comes after the component's own styles, so it can override the padding or the centring.
   */
  style?: StyleProp<ViewStyle>;
}

export function SuccessState({ title, subtitle, onDismiss, style }: Props) {
  const pop = useSuccessPop();
  return (
    <View role="group" accessibilityLabel={title} style={[styles.state, style]}>
      <Animated.View style={[styles.ring, pop]}>
        <Icon name="checkmark-circle" size={48} color={Colors.success} />
      </Animated.View>
      <Text style={styles.title}>{title}</Text>
      {subtitle ? <Text style={styles.subtitle}>{subtitle}</Text> : null}
      {onDismiss && (
        <Pressable
          accessibilityRole="button"
          onPress={onDismiss}
          hitSlop={4}
          style={({ pressed }) => [
            styles.button,
            { backgroundColor: pressed ? Colors.primaryPressed : Colors.primary },
          ]}
        >
          <Text style={styles.label}>Done</Text>
        </Pressable>
      )}
    </View>
  );
}

/**
 * The button is 40 high, a line of 20 plus 10 of padding above and below; its `hitSlop` of 4 on
 * each side makes 48 to tap.
 */
const styles = StyleSheet.create({
  state: { alignItems: 'center', justifyContent: 'center', padding: 28, gap: 10 },
  ring: {
    width: 72,
    height: 72,
    borderRadius: 36,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: Colors.successBg,
  },
  title: { fontSize: 18, fontWeight: '800', textAlign: 'center', color: Colors.textPrimary },
  subtitle: { fontSize: 14, lineHeight: 20, textAlign: 'center', color: Colors.textSecondary },
  button: { marginTop: 8, paddingVertical: 10, paddingHorizontal: 20, borderRadius: 10 },
  label: { fontSize: 14, lineHeight: 20, fontWeight: '800', textAlign: 'center', color: Colors.textInverse },
});
