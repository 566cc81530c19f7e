/*
 * Draws a progress bar as a fill of full width that is pushed to the left and cut off by the
 * track. A new ratio starts a motion towards it.
 */
import { useEffect, useState } from 'react';
import { Animated, StyleSheet, View } from 'react-native';
import { BorderRadius, Colors } from '@/theme';
import { glide } from './animation';

interface Props {
  /** 0 to 1. */
  ratio: number;
  color: string;
  height?: number;
}

/** How much of something is done. It says nothing to screen readers: write the figure beside it. */
export function RatioBar({ ratio, color, height = 4 }: Props) {
  // Known only after layout. Until then the fill isn't drawn, for it couldn't be shifted by the
  // right distance.
  const [width, setWidth] = useState(0);
  const [filled] = useState(() => new Animated.Value(0));
  // NaN and infinite values, such as from a division by zero, count as 0; 1.3 becomes 1.
  const target = Number.isFinite(ratio) ? Math.min(1, Math.max(0, ratio)) : 0;
  useEffect(() => {
    const motion = glide(filled, target, 400);
    motion.start();
    return () => motion.stop();
  }, [filled, target]);
  // In a track 200 wide, 0.25 gives a shift of -150, which leaves 50 in view.
  const translateX = filled.interpolate({ inputRange: [0, 1], outputRange: [-width, 0] });
  return (
    <View
      aria-hidden
      importantForAccessibility="no-hide-descendants"
      onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
      style={[styles.track, { height }]}
    >
      {width > 0 && (
        <Animated.View style={[styles.fill, { backgroundColor: color, transform: [{ translateX }] }]} />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  track: {
    alignSelf: 'stretch',
    borderRadius: BorderRadius.full,
    overflow: 'hidden',
    backgroundColor: Colors.border,
  },
  fill: { flex: 1, borderRadius: BorderRadius.full },
});
