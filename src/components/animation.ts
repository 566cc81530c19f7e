import { Animated, Easing, Platform } from 'react-native';

/**
 * Frames are computed on the UI thread, so that a busy script (a list that loads, a print) doesn't stall them. A browser
 * has no such driver.
 */
export const NATIVE_DRIVER = Platform.OS !== 'web';

/** The curve of a motion that names none. */
const defaultEasing = Easing.inOut(Easing.quad);

/** Of what a tap brings: it stands nearly still when the next tap can come. */
export const quickly = Easing.out(Easing.exp);

export const glide = (
  value: Animated.Value,
  toValue: number,
  duration: number,
  easing: (t: number) => number = defaultEasing,
) => Animated.timing(value, { toValue, duration, easing, useNativeDriver: NATIVE_DRIVER });
