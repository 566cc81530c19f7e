import { Circle, Ellipse, G, Rect } from 'react-native-svg';
import { IllustrationTokens as T } from './tokens';

/** The origin is the middle of the tray's upper edge. */
export function EmptyDeliveryCart({ x = 200, y = 150 }: { x?: number; y?: number }) {
  return (
    <G transform={`translate(${x} ${y})`}>
      <Ellipse cx={0} cy={58} rx={46} ry={7} fill={T.shadowDeep} opacity={0.14} />
      <Rect x={-3} y={-26} width={6} height={28} rx={3} fill={T.outlineSoft} />
      <Rect
        x={-42}
        y={0}
        width={84}
        height={36}
        rx={10}
        fill={T.surface}
        stroke={T.outline}
        strokeWidth={1.5}
        strokeDasharray="6 4"
      />
      <Circle cx={-26} cy={46} r={9} fill={T.uniformLight} />
      <Circle cx={26} cy={46} r={9} fill={T.uniformLight} />
    </G>
  );
}
