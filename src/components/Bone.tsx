import { useEffect, useState } from 'react';
import { Animated, type DimensionValue, StyleSheet } from 'react-native';
import { BorderRadius, Colors } from '@/theme';
import { glide } from './animation';

/** All grey placeholders (`Bone`) of one view share this value, so that they pulse together. */
export function usePulse({ from = 0.42, ms = 850 } = {}): Animated.Value {
  const [pulse] = useState(() => new Animated.Value(from));
  useEffect(() => {
    const beat = Animated.loop(Animated.sequence([glide(pulse, 1, ms), glide(pulse, from, ms)]));
    beat.start();
    return () => beat.stop();
  }, [pulse, from, ms]);
  return pulse;
}

interface Props {
  pulse: Animated.Value;
  width: DimensionValue;
  height: number;
  radius?: number;
}

/** Stands where a text or a picture will be, once it is loaded. */
export const Bone = ({ pulse, width, height, radius = BorderRadius.sm }: Props) => (
  <Animated.View style={[styles.bone, { width, height, borderRadius: radius, opacity: pulse }]} />
);

const styles = StyleSheet.create({ bone: { backgroundColor: Colors.border } });
