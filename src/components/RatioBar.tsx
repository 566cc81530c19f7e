import { useEffect, useState } from 'react';
import { Animated, StyleSheet, View } from 'react-native';
import { BorderRadius, Colors } from '@/theme';
import { glide } from './animation';

interface Props {
  /** 0 to 1. */
  ratio: number;
  color: string;
  track?: string;
  height?: number;
  durationMs?: number;
}

/** How much of something is done. It says nothing to screen readers: write the figure beside it. */
export function RatioBar({ ratio, color, track, height = 4, durationMs = 400 }: Props) {
  const [width, setWidth] = useState(0);
  const [filled] = useState(() => new Animated.Value(0));
  const target = Number.isFinite(ratio) ? Math.min(1, Math.max(0, ratio)) : 0;
  useEffect(() => {
    const motion = glide(filled, target, durationMs);
    motion.start();
    return () => motion.stop();
  }, [filled, target, durationMs]);
  const translateX = filled.interpolate({ inputRange: [0, 1], outputRange: [-width, 0] });
  return (
    <View
      aria-hidden
      importantForAccessibility="no-hide-descendants"
      onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
      style={[styles.track, { height, backgroundColor: track ?? Colors.border }]}
    >
      {width > 0 && (
        <Animated.View style={[styles.fill, { backgroundColor: color, transform: [{ translateX }] }]} />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  track: { alignSelf: 'stretch', borderRadius: BorderRadius.full, overflow: 'hidden' },
  fill: { flex: 1, borderRadius: BorderRadius.full },
});
