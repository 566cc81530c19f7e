/*
 * Draws an eye icon that springs between two poses when `revealed` changes. The icon itself is
 * swapped at once, while one animated value moves both tilt and size.
 */
import { useEffect, useState } from 'react';
import { Animated } from 'react-native';
import { NATIVE_DRIVER } from '@/components/animation';
import { Icon } from '@/components/Icon';
import { AUTH_SCREEN } from './authStyles';

export function AnimatedPasswordEye({ revealed }: { revealed: boolean }) {
  // Starts in the pose that fits the first `revealed`, so nothing moves on mount.
  const [turn] = useState(() => new Animated.Value(revealed ? 1 : 0));
  useEffect(() => {
    const spring = Animated.spring(turn, {
      toValue: revealed ? 1 : 0,
      damping: 16,
      stiffness: 320,
      useNativeDriver: NATIVE_DRIVER,
    });
    spring.start();
    // A second toggle ends the running spring before the next one starts.
    return () => spring.stop();
  }, [turn, revealed]);

  const rotate = turn.interpolate({ inputRange: [0, 1], outputRange: ['-12deg', '0deg'] });
  const scale = turn.interpolate({ inputRange: [0, 1], outputRange: [0.92, 1.02] });
  return (
    <Animated.View style={{ transform: [{ rotate }, { scale }] }}>
      <Icon name={revealed ? 'eye-off-outline' : 'eye-outline'} size={22} color={AUTH_SCREEN.icon} />
    </Animated.View>
  );
}
