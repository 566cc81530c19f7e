import { Circle, Ellipse, G, Path } from 'react-native-svg';
import { IllustrationTokens as T } from './tokens';

/* Parts of the human figures. The neck is at the origin, the soles are 103 below; light comes from the upper left. */

interface LegsProps {
  trousers: string;
  shoes: string;
}

export function Legs({ trousers, shoes }: LegsProps) {
  return (
    <G>
      <Path d="M-22 97c0 -6 6 -8 11 -8h8v14h-17q-2 0 -2 -3z" fill={shoes} />
      <Path d="M22 97c0 -6 -6 -8 -11 -8h-8v14h17q2 0 2 -3z" fill={shoes} />
      <Path d="M-20 52h40l-2 42h-14l-3 -30h-2l-3 30h-14z" fill={trousers} strokeLinejoin="round" />
      <Path d="M3 64l1 30h14l2 -42h-9z" fill={T.shadow} />
    </G>
  );
}

interface HeadProps {
  skin: string;
  /** The darker tone of neck, ears and nose. */
  shade: string;
}

/** Neck, ears and face, without hair. */
export function Head({ skin, shade }: HeadProps) {
  return (
    <G>
      <Path d="M-7 -8h14v9q-7 7 -14 0z" fill={shade} />
      <Circle cx={-18} cy={-17} r={4.5} fill={shade} />
      <Circle cx={18} cy={-17} r={4.5} fill={shade} />
      <Path d="M-18 -24c0 -12 8 -17 18 -17s18 5 18 17v5c0 13 -9 20 -18 20s-18 -7 -18 -20z" fill={skin} />
      <G fill={T.hair}>
        <Circle cx={-7} cy={-18} r={2.1} />
        <Circle cx={7} cy={-18} r={2.1} />
      </G>
      <G fill="none" stroke={T.hair} strokeLinecap="round">
        <Path d="M-10.5 -23.500q3.5 -2.2 6.5 -0.600M10.5 -23.500q-3.5 -2.2 -6.5 -0.6" strokeWidth={1.5} />
        <Path d="M-5.5 -9Q0 -4 5.5 -9" strokeWidth={1.9} />
      </G>
      <Path
        d="M-1.2 -14.500q1.2 1.2 2.4 0"
        fill="none"
        stroke={shade}
        strokeWidth={1.6}
        strokeLinecap="round"
      />
      <G fill={shade} opacity={0.45}>
        <Ellipse cx={-11.5} cy={-12} rx={3} ry={2} />
        <Ellipse cx={11.5} cy={-12} rx={3} ry={2} />
      </G>
    </G>
  );
}

interface ArmProps {
  /** From the shoulder to the wrist. */
  path: string;
  hand: readonly [x: number, y: number];
  sleeve: string;
  /** Colour of the sleeve's edge, so that the arm stands out from a body of the same colour. */
  edge: string;
  skin: string;
}

export function Arm({ path, hand: [x, y], sleeve, edge, skin }: ArmProps) {
  return (
    <G fill="none" strokeLinecap="round" strokeLinejoin="round">
      <Circle cx={x} cy={y} r={5.2} fill={skin} />
      <Path d={path} stroke={edge} strokeWidth={13.5} />
      <Path d={path} stroke={sleeve} strokeWidth={11.5} />
    </G>
  );
}

/** An arm that hangs from the left shoulder, turned outwards by `tilt` degrees. For the right arm, mirror it. */
export function HangingArm({ tilt, ...look }: { tilt: number } & Pick<ArmProps, 'sleeve' | 'edge' | 'skin'>) {
  return (
    <G transform={`translate(-27 14) rotate(${tilt})`}>
      <Arm path="M0 0V30" hand={[0, 39]} {...look} />
    </G>
  );
}
