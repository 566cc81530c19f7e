/*
 * Draws an empty cart as a group for use inside a scene's SVG, with a dashed outline for the tray.
 * It has a fixed size; only its position can be set.
 */
import { Circle, Ellipse, G, Path, Rect } from 'react-native-svg';
import { IllustrationTokens as T } from './tokens';

/** The origin is the middle of the tray's upper edge. */
export function EmptyDeliveryCart({ x = 200, y = 150 }: { x?: number; y?: number }) {
  // The wheels end at 63 + 11 = 74, just above the middle of the shadow at 75. The pole reaches 2
  // units into the tray, which is painted later and hides its end.
  return (
    <G transform={`translate(${x} ${y})`}>
      <Ellipse cx={0} cy={75} rx={46} ry={7} fill={T.shadowDeep} opacity={0.14} />
      <Rect x={-3} y={-26} width={6} height={28} rx={3} fill={T.outlineSoft} />
      <Rect
        x={-34}
        y={0}
        width={72}
        height={42}
        rx={10}
        fill={T.surface}
        stroke={T.outline}
        strokeWidth={1.5}
        strokeDasharray="6 4"
      />
      <Path d="M-32 50h68M-24 43v6M28 43v6" stroke={T.outline} strokeWidth={5} strokeLinecap="round" />
      {[-22, 26].map((wheel) => (
        <G key={wheel}>
          <Circle cx={wheel} cy={63} r={11} fill={T.uniformLight} />
          <Circle cx={wheel} cy={63} r={4} fill={T.outline} />
        </G>
      ))}
    </G>
  );
}
