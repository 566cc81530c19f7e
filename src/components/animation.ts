import { Animated, Easing, Platform } from 'react-native';

/**
 * On phones, animations run on the UI thread, so that busy JavaScript (a list that loads, a print) doesn't make them
 * stutter. Browsers have no such driver.
 */
export const NATIVE_DRIVER = Platform.OS !== 'web';

/** For what a tap opens: most of the way is done at once, so that it stands nearly still when the next tap can come. */
export const quickly = Easing.out(Easing.exp);

export const glide = (
  value: Animated.Value,
  toValue: number,
  duration: number,
  easing?: (t: number) => number,
) => Animated.timing(value, { toValue, duration, easing, useNativeDriver: NATIVE_DRIVER });
