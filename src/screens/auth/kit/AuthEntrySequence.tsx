import { type ReactNode, useEffect, useState } from 'react';
import { Animated, Easing } from 'react-native';
import { glide } from '@/components/animation';

/** Fades its children in while they rise into their place. */
export function useEntrance(delayMs: number, durationMs: number, riseFrom: number) {
  const [shown] = useState(() => new Animated.Value(0));
  useEffect(() => {
    shown.setValue(0);
    const entrance = Animated.sequence([
      Animated.delay(delayMs),
      glide(shown, 1, durationMs, Easing.out(Easing.cubic)),
    ]);
    entrance.start();
    return () => entrance.stop();
  }, [shown, delayMs, durationMs]);
  const translateY = shown.interpolate({ inputRange: [0, 1], outputRange: [riseFrom, 0] });
  return { opacity: shown, transform: [{ translateY }] };
}

interface Props {
  /** The place on the page: each one waits a little longer than the one before. */
  index?: number;
  /** Replaces the delay that follows from `index`. */
  delayMs?: number;
  children: ReactNode;
}

export function AuthEntrySequence({ index = 0, delayMs, children }: Props) {
  return <Animated.View style={useEntrance(delayMs ?? index * 80, 420, 14)}>{children}</Animated.View>;
}
