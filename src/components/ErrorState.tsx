/*
 * Shows an error as an alert: an icon in a ring, a title, an optional explanation and an optional
 * retry button. The first retry flips a flag that feeds the ring's motion. When `useWordsOnly`
 * says so, the ring goes and the padding shrinks, but the button stays.
 */
import { useState } from 'react';
import { Animated, Pressable, type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { Colors, Layout } from '@/theme';
import { Icon } from './Icon';
import { useShakeMotion } from './illustrations';
import { useWordsOnly } from './listRoom';

interface Props {
  title: string;
  subtitle?: string;
  retryLabel?: string;
  /**
   * Without it there is no button, whatever `retryLabel` says.
   */
  onRetry?: () => void;
  style?: StyleProp<ViewStyle>;
}

/** For a load that failed take `RetryState`. */
export function ErrorState({ title, subtitle, retryLabel = 'Try again', onRetry, style }: Props) {
  // Goes from false to true once and isn't set back, so later presses don't change what the motion
  // hook receives. A fresh mount starts at false again.
  const [hasRetried, setHasRetried] = useState(false);
  const shake = useShakeMotion(hasRetried);
  const isWordsOnly = useWordsOnly();
  return (
    <View
      accessibilityRole="alert"
      accessibilityLabel={title}
      style={[styles.state, isWordsOnly && styles.low, style]}
    >
      {!isWordsOnly && (
        <Animated.View style={[styles.ring, shake]}>
          <Icon name="alert-circle-outline" size={44} color={Colors.error} />
        </Animated.View>
      )}
      <Text style={styles.title}>{title}</Text>
      {subtitle ? <Text style={styles.subtitle}>{subtitle}</Text> : null}
      {onRetry && (
        <Pressable
          accessibilityRole="button"
          onPress={() => {
            // Set first, so the flag is recorded even if `onRetry` throws. Nothing waits for the
            // retry or blocks the button: each press calls `onRetry` again.
            setHasRetried(true);
            onRetry();
          }}
          hitSlop={4}
          style={({ pressed }) => [
            styles.button,
            { backgroundColor: pressed ? Colors.primarySubtle : Colors.surface },
          ]}
        >
          <Text style={styles.label}>{retryLabel}</Text>
        </Pressable>
      )}
    </View>
  );
}

/**
 * `low` follows `state` in the list and cuts the padding from 28 to 8. The ring's radius is half
 * its side, which makes it a circle.
 */
const styles = StyleSheet.create({
  state: { alignItems: 'center', justifyContent: 'center', padding: 28, gap: 10 },
  low: { padding: 8 },
  ring: {
    width: 72,
    height: 72,
    borderRadius: 36,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: Colors.errorBg,
  },
  title: { fontSize: 17, fontWeight: '800', textAlign: 'center', color: Colors.textPrimary },
  subtitle: { fontSize: 14, lineHeight: 20, textAlign: 'center', color: Colors.textSecondary },
  button: {
    marginTop: 8,
    paddingVertical: 10,
    paddingHorizontal: 20,
    borderWidth: Layout.divider,
    borderRadius: 10,
    borderColor: Colors.border,
  },
  label: { fontSize: 14, lineHeight: 20, fontWeight: '700', textAlign: 'center', color: Colors.primary },
});
