/*
 * Supplies the stateless scenery that scenes stack behind and around their figures. Positions are
 * in the scene's 320 × 240 units, and callers decide the overlap by the order in which they place
 * the parts. Colours come from the tokens, except for one gradient fill that the counter asks for
 * through a hook.
 */
import { Ellipse, G, Path, Rect } from 'react-native-svg';
import { useGradientFill } from './IllustrationCanvas';
import { IllustrationTokens as T } from './tokens';

interface SceneShadowProps {
  cx: number;
  cy: number;
  rx?: number;
  ry?: number;
  opacity?: number;
}

export function SceneShadow({ cx, cy, rx = 48, ry = 10, opacity = 0.18 }: SceneShadowProps) {
  // The opacity multiplies the alpha already in the colour: 0.2 × 0.18 leaves about 0.036 by
  // default.
  return <Ellipse cx={cx} cy={cy} rx={rx} ry={ry} fill={T.shadowDeep} opacity={opacity} />;
}

interface AmbientOrbProps {
  cx: number;
  cy: number;
  r: number;
  fill: string;
  opacity?: number;
}

/** A soft blob in the background. */
export function AmbientOrb({ cx, cy, r, fill, opacity = 0.35 }: AmbientOrbProps) {
  // Slightly flattened: a radius of 60 gives a half-height of 51.
  return <Ellipse cx={cx} cy={cy} rx={r} ry={0.85 * r} fill={fill} opacity={opacity} />;
}

interface StorageShelfProps {
  x: number;
  y: number;
  w?: number;
  h?: number;
  empty?: boolean;
}

/**
 * Pairs of fill and stroke. The stroke is also the React key, so no two pairs may share one. The
 * number of pairs has to match the divisor of `boxWidth`.
 */
const boxes = [
  [T.secondaryLight, T.secondary],
  [T.primaryLight, T.primary],
  [T.accentLight, T.accent],
] as const;

export function StorageShelf({ x, y, w = 120, h = 80, empty = false }: StorageShelfProps) {
  // The 40 is two margins of 14 and two gaps of 6. With w = 120 each box is 26.7 wide and the last
  // ends at 106, again 14 from the edge. A width of 40 or less leaves no room for boxes.
  const boxWidth = (w - 40) / 3;
  // Boxes stand on the upper level, so their top is that level minus their height: for h = 80, 28
  // - 17.6 = 10.4 below `y`, just inside the inner panel that starts at 8.
  const boxHeight = 0.22 * h;
  return (
    <G>
      <Ellipse cx={x + w / 2} cy={y + h + 6} rx={0.45 * w} ry={8} fill={T.shadowDeep} opacity={0.12} />
      <Rect x={x} y={y} width={w} height={h} rx={12} fill={T.surface} stroke={T.outline} strokeWidth={1.5} />
      <Rect x={x + 8} y={y + 8} width={w - 16} height={h - 16} rx={6} fill={T.bgDeep} />
      {[0.35, 0.65].map((level) => (
        <G key={level}>
          <Rect x={x + 8} y={y + level * h} width={w - 16} height={9} fill={T.shadow} />
          <Rect x={x + 8} y={y + level * h} width={w - 16} height={4} rx={2} fill={T.outlineSoft} />
        </G>
      ))}
      <Path
        d={`M${x + 16} ${y + h}v7M${x + w - 16} ${y + h}v7`}
        stroke={T.outline}
        strokeWidth={7}
        strokeLinecap="round"
      />
      {!empty &&
        boxes.map(([fill, stroke], index) => (
          <Rect
            key={stroke}
            x={x + 14 + index * (boxWidth + 6)}
            y={y + 0.35 * h - boxHeight}
            width={boxWidth}
            height={boxHeight}
            rx={3}
            fill={fill}
            stroke={stroke}
            strokeWidth={1.2}
          />
        ))}
    </G>
  );
}

/** The floor from the wall at `y` to the front. */
export function Floor({
  y,
  fill = T.outlineSoft,
  opacity = 0.6,
}: {
  y: number;
  fill?: string;
  opacity?: number;
}) {
  // Only the upper edge moves. The sides always run to 216, where corners of radius 24 lead to the
  // bottom at 240, so `y` has to stay above 216 or the outline folds over itself.
  return (
    <Path d={`M0 ${y}H320V216a24 24 0 0 1 -24 24H24a24 24 0 0 1 -24 -24z`} fill={fill} opacity={opacity} />
  );
}

/** The counter top across the scene, with its upper edge at `y`. */
export function CounterSurface({ y = 168 }: { y?: number }) {
  const screen = useGradientFill('primary');
  // Details are offset from `y` and move with the counter. Its width is fixed: 24 to 296, centred
  // on 160.
  return (
    <G>
      <Rect
        x={24}
        y={y}
        width={272}
        height={56}
        rx={14}
        fill={T.surface}
        stroke={T.outline}
        strokeWidth={1.5}
      />
      <Path d={`M25 ${y + 10}v-1a13 8 0 0 1 13 -8h244a13 8 0 0 1 13 8v1z`} fill={T.outlineSoft} />
      <Rect x={38} y={y + 18} width={50} height={28} rx={8} fill={T.bgDeep} />
      <Rect x={95} y={y + 20} width={17} height={24} rx={5} fill={screen} opacity={0.85} />
      <G fill={T.bgDeep}>
        <Rect x={206} y={y + 18} width={36} height={28} rx={8} />
        <Rect x={247} y={y + 18} width={36} height={28} rx={8} />
      </G>
      <Path
        d={`M218 ${y + 26}h12M259 ${y + 26}h12`}
        stroke={T.outline}
        strokeWidth={3}
        strokeLinecap="round"
      />
    </G>
  );
}
