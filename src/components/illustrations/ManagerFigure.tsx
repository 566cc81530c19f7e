/*
 * Draws a manager as a group to be placed inside a scene's SVG, either holding a tablet or with
 * both arms hanging. The hair is in two parts: one painted before the body, so that it falls
 * behind the shoulders, and one after the head, so that it frames the face.
 */
import { Circle, G, Path, Rect } from 'react-native-svg';
import { Arm, HangingArm, Head, Legs } from './body';
import { IllustrationTokens as T } from './tokens';

interface Props {
  x?: number;
  y?: number;
  scale?: number;
  withTablet?: boolean;
}

/**
 * Shared by the hanging arms and the arm with the tablet, so that the sleeves match.
 */
const sleeve = { sleeve: T.secondaryDark, edge: T.secondary, skin: T.skin };

export function ManagerFigure({ x = 168, y = 132, scale = 1, withTablet = true }: Props) {
  // Positions are relative to the middle of the neckline. Without a tablet the second arm is the
  // first one mirrored at x = 0, so both lean by the same angle.
  return (
    <G transform={`translate(${x} ${y}) scale(${scale})`}>
      <Path d="M-20 -22c-5 14 -4 24 1 30h38c5 -6 6 -16 1 -30z" fill={T.hair} />
      <Legs trousers={T.uniformLight} shoes={T.hair} />
      <Path
        d="M-12 0c-12 1 -18 7 -18 16l6 24l-4 30q14 5 28 5t28 -5l-4 -30l6 -24c0 -9 -6 -15 -18 -16z"
        fill={T.secondary}
      />
      <Path d="M-10 0h20l-5 73.500q-5 0.5 -10 0z" fill={T.secondaryLight} />
      <Path d="M-10 0l10 14l10 -14l4 1l-9 22l-5 -7l-5 7l-9 -22z" fill={T.secondaryDark} />
      <HangingArm tilt={6} {...sleeve} />
      {withTablet ? (
        <TabletInHand />
      ) : (
        <G transform="scale(-1 1)">
          <HangingArm tilt={6} {...sleeve} />
        </G>
      )}
      <Head skin={T.skin} shade={T.skinShadow} />
      <Path
        d="M-20 -12c-5 -20 5 -33 20 -33s25 13 20 33c-4 -3 -6 -9 -6 -15c-9 1 -17 -1 -22 -7c-2 9 -6 17 -12 22z"
        fill={T.hair}
      />
      <G fill={T.accent}>
        <Circle cx={-18} cy={-10} r={1.8} />
        <Circle cx={18} cy={-10} r={1.8} />
      </G>
    </G>
  );
}

function TabletInHand() {
  // The order makes the grip: the tablet covers part of the hand, and the short stroke in skin
  // colour at the end lays a finger over it. The tablet is drawn around its own centre, so the
  // turn by -8 degrees leaves that centre at (54, 26).
  return (
    <G>
      <Arm path="M27 14L37 42" hand={[40, 49]} {...sleeve} />
      <G transform="translate(54 26) rotate(-8)">
        <Rect
          x={-20}
          y={-27}
          width={40}
          height={54}
          rx={6}
          fill={T.surface}
          stroke={T.outline}
          strokeWidth={1.5}
        />
        <Rect x={-15} y={-22} width={30} height={10} rx={3} fill={T.primaryLight} />
        <Rect x={-15} y={-7} width={30} height={4} rx={2} fill={T.outlineSoft} />
        <Rect x={-15} y={1} width={20} height={4} rx={2} fill={T.outlineSoft} />
        <Path
          d="M-5 14l5 5l10 -10"
          stroke={T.success}
          strokeWidth={3}
          strokeLinecap="round"
          strokeLinejoin="round"
          fill="none"
        />
      </G>
      <Path d="M38 45l6 2" stroke={T.skin} strokeWidth={5} strokeLinecap="round" />
    </G>
  );
}
