/*
 * Draws a chef as a group to be placed inside a scene's SVG. The pose decides the arms, the
 * variant decides the colours of skin, coat and apron. Parts are painted from back to front: legs,
 * coat, apron, arms, head, neckerchief, hair and hat, so moving one changes what it covers.
 */
import { Circle, Ellipse, G, Path, Rect } from 'react-native-svg';
import { Arm, HangingArm, Head, Legs } from './body';
import { type IllustrationVariant, IllustrationTokens as T } from './tokens';

interface Props {
  x?: number;
  y?: number;
  scale?: number;
  pose?: 'cooking' | 'waiting' | 'relaxed';
  variant?: IllustrationVariant;
}

/**
 * The second outfit is for drawings on the primary colour: a white coat and a see-through apron.
 */
const outfits = {
  default: {
    skin: T.skin,
    shade: T.skinShadow,
    uniform: T.uniform,
    edge: T.uniformLight,
    apron: T.primaryLight,
  },
  onPrimary: {
    skin: '#FCD9BD',
    shade: T.skin,
    uniform: '#FFFFFF',
    edge: T.outline,
    apron: 'rgba(255,255,255,0.85)',
  },
};

/** By how many degrees the arms lean outwards. */
const armTilts: Record<string, number> = { relaxed: -4, waiting: 8 };

export function ChefFigure({ x = 160, y = 130, scale = 1, pose = 'cooking', variant = 'default' }: Props) {
  // There is no fallback here: a variant without an entry in `outfits` would throw.
  const { skin, shade, uniform, edge, apron } = outfits[variant];
  const sleeve = { sleeve: uniform, edge, skin };
  // "cooking" has no entry in the table, so its one hanging arm gets -12 degrees. In the other
  // poses this same element is drawn again, mirrored by `scale(-1 1)`, which keeps both arms
  // alike.
  const arm = <HangingArm tilt={armTilts[pose] ?? -12} {...sleeve} />;
  // The origin is the middle of the coat's upper edge. Scaling happens around it before the shift:
  // with y = 130 and scale 1 the coat's hem, at 64, lands on 194.
  return (
    <G transform={`translate(${x} ${y}) scale(${scale})`}>
      <Legs trousers={T.uniformLight} shoes={T.hair} />
      <Path
        d="M-13 0c-12 1 -19 7 -19 17l5 47h54l5 -47c0 -10 -7 -16 -19 -17z"
        fill={uniform}
        stroke={edge}
        strokeWidth={1}
      />
      <Apron fill={uniform} />
      <Apron fill={apron} opacity={variant === 'onPrimary' ? 0.9 : 1} />
      {arm}
      {pose === 'cooking' ? <ServingArm {...sleeve} /> : <G transform="scale(-1 1)">{arm}</G>}
      <Head skin={skin} shade={shade} />
      <Path d="M-13 -1q13 9 26 0l-2 8q-11 6 -22 0z" fill={T.primary} />
      <Path d="M-1 7l-7 9l5 2l4 -7l4 7l5 -2l-7 -9z" fill={T.primaryDark} />
      <Circle cx={0.5} cy={7} r={3} fill={T.primary} />
      <Path d="M-19 -33h5q1 7 -3 12q-2 -2 -2 -5zM19 -33h-5q-1 7 3 12q2 -2 2 -5z" fill={T.hair} />
      <Hat />
    </G>
  );
}

/**
 * Drawn twice by the figure: first in the coat's colour, then in the apron's. The apron reaches
 * down to y = 75 and the coat only to 64, so without the first layer the legs would show through a
 * translucent apron.
 */
function Apron({ fill, opacity }: { fill: string; opacity?: number }) {
  return (
    <G stroke={T.primary} strokeWidth={1.2} strokeLinecap="round">
      <Path d="M-11 24l-5 -18M11 24l5 -18M-27 42h54" fill="none" opacity={0.7} />
      <Path
        d="M-12 22h24q2 0 2.5 2c1 8 3 12 7 16l1.5 30q0 5 -5 5h-36q-5 0 -5 -5l1.5 -30c4 -4 6 -8 7 -16q0.5 -2 2.5 -2z"
        fill={fill}
        opacity={opacity}
      />
      <Path d="M-11 50h22v8q0 4 -4 4h-14q-4 0 -4 -4z" fill="none" opacity={0.6} />
    </G>
  );
}

function Hat() {
  // The band comes last. Its upper edge rises from -41 at the ends to -43.5 in the middle, and so
  // it overlaps the crown's lower edge at -39 and the feet of the pleats at -42.
  return (
    <G fill={T.surface} stroke={T.outline} strokeWidth={1.5} strokeLinejoin="round">
      <Path d="M-17 -39c-13 0 -17 -17 -5 -21c1 -12 16 -16 22 -8c6 -8 21 -4 22 8c12 4 8 21 -5 21z" />
      <Path d="M-8 -42v-8M0 -42v-11M8 -42v-8" strokeLinecap="round" fill="none" />
      <Path d="M-18.5 -41q18.5 -5 37 0l-0.5 11q-18 -5 -36 0z" />
    </G>
  );
}

/** The right arm holds a dish out at the height of the shoulder. */
function ServingArm(look: { sleeve: string; edge: string; skin: string }) {
  // The dish spans x 42 to 80 and its bottom is at y = 26, just above the hand's point at (58,
  // 27). Moving the arm means moving the dish, its contents and its rim too.
  return (
    <G>
      <Arm path="M27 14L33 36L50 30" hand={[58, 27]} {...look} />
      <G stroke={T.secondary} strokeWidth={1.5} strokeLinejoin="round">
        <Path d="M42 11h38c0 9 -7 15 -19 15s-19 -6 -19 -15z" fill={T.secondaryLight} />
        <Ellipse cx={61} cy={11} rx={19} ry={4.5} fill={T.surface} />
      </G>
      <G>
        <Circle cx={55} cy={9} r={4.5} fill={T.accent} />
        <Circle cx={62} cy={7} r={5} fill={T.warning} />
        <Circle cx={69} cy={9} r={4} fill={T.accent} />
        <Rect x={60} y={1} width={5} height={3} rx={1.5} fill={T.success} />
      </G>
      <Path d="M43 12q18 7 36 0" fill="none" stroke={T.secondary} strokeWidth={1.5} />
    </G>
  );
}
