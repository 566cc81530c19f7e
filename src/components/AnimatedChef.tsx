/*
 * Shows the chef scene with two motions: the style from `useFloatMotion` moves the frame, and
 * `animate` is passed on to the scene inside it.
 */
import { Animated, StyleSheet } from 'react-native';
import { IllustrationTokens, type IllustrationVariant, useFloatMotion } from './illustrations';
import { SplashChefSetupScene } from './illustrations/SplashChefSetupScene';

interface Props {
  /**
   * Passed on as the width only.
   */
  size?: number;
  variant?: IllustrationVariant;
}

export function AnimatedChef({ size = IllustrationTokens.size.lg, variant = 'onPrimary' }: Props) {
  const float = useFloatMotion();
  return (
    <Animated.View style={[styles.frame, float]}>
      <SplashChefSetupScene width={size} variant={variant} animate />
    </Animated.View>
  );
}

const styles = StyleSheet.create({ frame: { alignItems: 'center', justifyContent: 'center' } });
