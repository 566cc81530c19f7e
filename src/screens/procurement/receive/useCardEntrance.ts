import { useEffect, useState } from 'react';
import { Animated } from 'react-native';
import { glide } from '@/components/animation';

/** The first ten cards of a list fade in one after another, the others together. */
export function useCardEntrance(index: number) {
  const [shown] = useState(() => new Animated.Value(0));
  useEffect(() => {
    const entrance = Animated.sequence([Animated.delay(Math.min(index, 10) * 35), glide(shown, 1, 280)]);
    entrance.start();
    return () => entrance.stop();
  }, [shown, index]);
  const translateY = shown.interpolate({ inputRange: [0, 1], outputRange: [-10, 0] });
  return { opacity: shown, transform: [{ translateY }] };
}
