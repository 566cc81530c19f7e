import { useEffect, useState } from 'react';
import { Animated } from 'react-native';
import { glide } from '@/components/animation';

/** A card glows for about a minute. */
const BLINKS = 40;

/** The opacity of a light that catches the eye from the other end of the room. */
export function useGlow(isOn: boolean): Animated.Value {
  const [opacity] = useState(() => new Animated.Value(0));
  useEffect(() => {
    if (!isOn) return;
    const blink = Animated.sequence([glide(opacity, 1, 700), glide(opacity, 0, 700)]);
    const blinking = Animated.loop(blink, { iterations: BLINKS });
    blinking.start();
    return () => {
      blinking.stop();
      opacity.setValue(0);
    };
  }, [isOn, opacity]);
  return opacity;
}
