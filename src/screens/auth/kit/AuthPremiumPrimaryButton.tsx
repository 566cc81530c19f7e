/*
 * Renders the gradient button for a form's main action, with a busy state that swaps the text,
 * shows a spinner and blocks presses. One animated value, 0 at rest and 1 when held down, drives
 * both the lift and the shrinking. Press and release move it, and so does the end of loading.
 */
import { LinearGradient } from 'expo-linear-gradient';
import { type ReactNode, useEffect, useState } from 'react';
import { ActivityIndicator, Animated, Pressable, StyleSheet, Text } from 'react-native';
import { NATIVE_DRIVER } from '@/components/animation';
import { Brand } from '@/theme';
import { authRipplePrimary, faceFor } from './palette';

interface Props {
  label: string;
  /** Shown beside the spinner; by default `label`. */
  loadingLabel?: string;
  loading?: boolean;
  disabled?: boolean;
  onPress: () => void;
  accessibilityLabel?: string;
  /**
   * Gives way while `loading` is set, when the spinner stands on the other side of the text.
   */
  rightAccessory?: ReactNode;
}

export function AuthPremiumPrimaryButton({
  label,
  loadingLabel = label,
  loading = false,
  disabled = false,
  onPress,
  accessibilityLabel,
  rightAccessory,
}: Props) {
  const { pressStyle, press, release } = usePressMotion(loading);
  const text = loading ? loadingLabel : label;
  // Both states block presses, but the button is dimmed only when it is disabled without loading.
  const isInactive = loading || disabled;
  return (
    <Animated.View style={[styles.button, pressStyle, disabled && !loading && styles.disabled]}>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={accessibilityLabel ?? text}
        aria-busy={loading}
        disabled={isInactive}
        android_ripple={authRipplePrimary}
        onPress={onPress}
        onPressIn={press}
        onPressOut={release}
        style={styles.face}
      >
        <LinearGradient
          colors={[Brand.primary, Brand.primaryDark]}
          start={{ x: 0, y: 0 }}
          end={{ x: 1, y: 1 }}
          style={styles.gradient}
        />
        {loading && <ActivityIndicator size="small" color={Brand.surface} />}
        <Text style={[styles.label, faceFor(text, 'bold')]}>{text}</Text>
        {!loading && rightAccessory}
      </Pressable>
    </Animated.View>
  );
}

/** The button shrinks a little while it is pressed. When `loading` ends, it has its full size in any case. */
function usePressMotion(loading: boolean) {
  const [pressed] = useState(() => new Animated.Value(0));
  const press = () => spring(pressed, 1, { damping: 18, stiffness: 420 });
  const release = () => spring(pressed, 0, { damping: 16, stiffness: 320 });
  useEffect(() => {
    // Brings the value back to 0 even if no release event came while the button was blocked. On
    // mount it is 0 already, so nothing moves.
    if (!loading) spring(pressed, 0, { damping: 16, stiffness: 320 });
  }, [loading, pressed]);
  // Half way down, at 0.5, the lift is -1 and the scale 0.9925. The springs may overshoot, and the
  // interpolation then simply runs on past its ends.
  const between = (rest: number, down: number) =>
    pressed.interpolate({ inputRange: [0, 1], outputRange: [rest, down] });
  return {
    press,
    release,
    pressStyle: { transform: [{ translateY: between(0, -2) }, { scale: between(1, 0.985) }] },
  };
}

/**
 * Starting an animation on a value ends the one that runs on it, so a quick press and release need
 * no stop call.
 */
const spring = (value: Animated.Value, toValue: number, feel: { damping: number; stiffness: number }) =>
  Animated.spring(value, { toValue, ...feel, useNativeDriver: NATIVE_DRIVER }).start();

const styles = StyleSheet.create({
  button: { borderRadius: 18, boxShadow: '0 8px 20px rgba(2, 132, 199, 0.28)' },
  disabled: { opacity: 0.55 },
  face: {
    height: 56,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 10,
    borderRadius: 18,
    overflow: 'hidden',
  },
  gradient: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
  label: { fontSize: 18, color: Brand.surface },
});
