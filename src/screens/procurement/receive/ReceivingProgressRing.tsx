/*
 * Draws a ring that fills clockwise with a ratio, and writes the percentage and a label inside it.
 * The ratio is first held between 0 and 1, and the text, the arc and the accessibility label are
 * then all taken from that one value.
 */
import { StyleSheet, Text, View } from 'react-native';
import Svg, { Circle } from 'react-native-svg';
import { Colors, FontWeight, Type } from '@/theme';

const STROKE = 5;

interface Props {
  /** 0 to 1. */
  ratio: number;
  /**
   * Width and height in points; the percentage's font size grows with it, the label's does not.
   */
  size?: number;
  label: string;
}

export function ReceivingProgressRing({ ratio, size = 52, label }: Props) {
  // A ratio of 1.2 is drawn as a full ring and reads 100%. At 0 the arc is left out altogether,
  // because its round cap could still show as a dot.
  const done = Math.min(1, Math.max(0, ratio));
  const percent = `${Math.round(done * 100)}%`;
  // A stroke lies half outside its path, so the radius is cut by half a stroke to keep the ring
  // within the box: (52 - 5) / 2 = 23.5.
  const radius = (size - STROKE) / 2;
  // The circumference, about 147.7 for a radius of 23.5. The arc is one dash of this length pushed
  // back by the part not done, so a ratio of 0.25 hides about 110.7 of it.
  const length = 2 * Math.PI * radius;
  const circle = { cx: size / 2, cy: size / 2, r: radius, strokeWidth: STROKE, fill: 'none' };
  return (
    <View
      accessible
      role="img"
      accessibilityLabel={`${label} ${percent}`}
      style={[styles.ring, { width: size, height: size }]}
    >
      <View style={StyleSheet.absoluteFill}>
        <Svg width={size} height={size}>
          <Circle {...circle} stroke={Colors.border} />
          {done > 0 && (
            <Circle
              {...circle}
              stroke={Colors.primary}
              strokeLinecap="round"
              strokeDasharray={[length, length]}
              strokeDashoffset={length * (1 - done)}
              // It begins at twelve o'clock.
              transform={`rotate(-90 ${size / 2} ${size / 2})`}
            />
          )}
        </Svg>
      </View>
      <Text allowFontScaling={false} style={[styles.percent, { fontSize: size * 0.22 }]}>
        {percent}
      </Text>
      <Text allowFontScaling={false} style={styles.label}>
        {label}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  ring: { flexShrink: 0, alignItems: 'center', justifyContent: 'center' },
  percent: { fontWeight: FontWeight.bold, color: Colors.primary },
  label: { ...Type.caption, fontSize: 9, lineHeight: 11, color: Colors.textSecondary },
});
