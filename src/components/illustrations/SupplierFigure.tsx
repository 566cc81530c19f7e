/*
 * Draws a standing figure from the shared body parts plus its own clothes, hair and optional
 * boxes. All paths are relative to the neck, which the outer group puts at `x`, `y`. Later parts
 * overlap earlier ones: the torso covers the top of the trousers, and the hair lies on the head.
 */
import { G, Path, Rect } from 'react-native-svg';
import { HangingArm, Head, Legs } from './body';
import { IllustrationTokens as T } from './tokens';

interface Props {
  x?: number;
  y?: number;
  scale?: number;
  withBoxes?: boolean;
}

export function SupplierFigure({ x = 150, y = 128, scale = 1, withBoxes = true }: Props) {
  // One element serves for both arms. The second use is mirrored by `scale(-1 1)`, which works
  // because the body is symmetrical about x = 0: the left shoulder at -27 becomes the right one at
  // 27.
  const arm = <HangingArm tilt={5} sleeve={T.accent} edge={T.warning} skin={T.skinShadow} />;
  // Scaling comes after the translation, so the figure grows around its neck and `x`, `y` stay
  // put. The soles land at y + 103 × scale.
  return (
    <G transform={`translate(${x} ${y}) scale(${scale})`}>
      <Legs trousers={T.uniformLight} shoes={T.hair} />
      <G stroke={T.accent} strokeWidth={1.8} strokeLinejoin="round">
        <Path
          d="M-13 0c-12 1 -18 7 -18 17l3 44q0 4 4 4h48q4 0 4 -4l3 -44c0 -10 -6 -16 -18 -17z"
          fill={T.accentLight}
        />
        <Path d="M-8 2h16l-2 63h-12z" fill={T.surface} strokeWidth={1} />
        <Path d="M0 10v55M-24 46h10M14 46h10" strokeWidth={1.5} strokeLinecap="round" />
      </G>
      {arm}
      <G transform="scale(-1 1)">{arm}</G>
      <Head skin={T.skinShadow} shade="#EA7A2B" />
      <Path d="M-14 -1l6 -3q8 7 16 0l6 3l-7 8l-7 -4l-7 4z" fill={T.accent} />
      <Path
        d="M-19 -20c-3 -16 7 -25 20 -25s21 9 18 25q-2 -1 -2 -5c0 -5 -3 -8 -7 -8c-8 2 -15 1 -20 -1c-4 2 -7 5 -7 9q0 4 -2 5z"
        fill={T.hair}
      />
      {withBoxes && <Boxes />}
    </G>
  );
}

/**
 * The upper box stands on the peak of the lid: its lower edge, 11 + 20 = 31, equals 40 - 9, and
 * both are centred on x = 59.
 */
function Boxes() {
  return (
    <G strokeWidth={1.5} strokeLinejoin="round">
      <Rect x={38} y={38} width={42} height={28} rx={4} fill={T.primaryLight} stroke={T.primary} />
      <Path d="M36 40l23 -9l23 9z" fill={T.surface} stroke={T.primary} />
      <Rect
        x={45}
        y={11}
        width={28}
        height={20}
        rx={4}
        fill={T.secondaryLight}
        stroke={T.secondary}
        opacity={0.9}
      />
    </G>
  );
}
