/*
 * Draws a level as a solid fill over a faint layer of the same colour. Screen readers skip the
 * bar, so it tells them nothing by itself.
 */
import { StyleSheet, View } from 'react-native';
import { BorderRadius } from '@/theme';

interface Props {
  /**
   * Used directly as the width of the fill. The track clips what goes beyond it, so 130 looks like
   * 100.
   */
  percent: number;
  color: string;
  height?: number;
}

/** Not animated, unlike `RatioBar`: lists hold hundreds of them. */
export const LevelBar = ({ percent, color, height = 6 }: Props) => (
  <View aria-hidden importantForAccessibility="no-hide-descendants" style={[styles.track, { height }]}>
    <View style={[styles.rest, { backgroundColor: color }]} />
    <View style={[styles.fill, { width: `${percent}%`, backgroundColor: color }]} />
  </View>
);

const styles = StyleSheet.create({
  track: { borderRadius: BorderRadius.full, overflow: 'hidden' },
  rest: { ...StyleSheet.absoluteFill, opacity: 0.2 },
  fill: { height: '100%', borderRadius: BorderRadius.full },
});
