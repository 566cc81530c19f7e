import { Circle, Ellipse, G, Path, Rect } from 'react-native-svg';
import { type IllustrationVariant, IllustrationTokens as T } from './tokens';

interface Props {
  x?: number;
  y?: number;
  scale?: number;
  pose?: 'cooking' | 'waiting' | 'relaxed';
  variant?: IllustrationVariant;
}

const outfits = {
  default: { skin: T.skin, uniform: T.uniform, apron: T.primaryLight },
  onPrimary: { skin: '#FCD9BD', uniform: '#FFFFFF', apron: 'rgba(255,255,255,0.85)' },
};

/** Degrees by which the arms lean inwards. */
const armTilts: Record<string, number> = { relaxed: 4, waiting: -8 };

export function ChefFigure({ x = 160, y = 130, scale = 1, pose = 'cooking', variant = 'default' }: Props) {
  const { skin, uniform, apron } = outfits[variant];
  const tilt = armTilts[pose] ?? 12;
  return (
    <G transform={`translate(${x} ${y}) scale(${scale})`}>
      <Rect x={-30} y={2} width={60} height={86} rx={20} fill={uniform} />
      <Rect
        x={-19}
        y={24}
        width={38}
        height={58}
        rx={10}
        fill={apron}
        stroke={T.primary}
        strokeWidth={1.2}
        opacity={variant === 'onPrimary' ? 0.9 : 1}
      />
      <Circle cx={0} cy={-17} r={21} fill={skin} />
      <Path
        d="M-19 -36c-12 -2 -15 -18 -4 -23c1 -12 17 -15 23 -7c6 -8 22 -5 23 7c11 5 8 21 -4 23z"
        fill={T.surface}
        stroke={T.outline}
        strokeWidth={1.5}
      />
      <Rect
        x={-20}
        y={-40}
        width={40}
        height={10}
        rx={4}
        fill={T.surface}
        stroke={T.outline}
        strokeWidth={1.5}
      />
      <Circle cx={-7} cy={-18} r={2.2} fill={T.hair} />
      <Circle cx={7} cy={-18} r={2.2} fill={T.hair} />
      <Path d="M-7 -10Q0 -4 7 -10" stroke={T.hair} strokeWidth={2} strokeLinecap="round" fill="none" />
      <G transform={`translate(-35 13) rotate(${-tilt})`}>
        <Rect x={-6} y={-5} width={12} height={46} rx={6} fill={uniform} />
      </G>
      <G transform={`translate(35 13) rotate(${tilt})`}>
        <Rect x={-6} y={-5} width={12} height={46} rx={6} fill={uniform} />
      </G>
      {pose === 'cooking' && (
        <G>
          <Path
            d="M44 14h34c0 9 -7 14 -17 14s-17 -5 -17 -14z"
            fill={T.secondaryLight}
            stroke={T.secondary}
            strokeWidth={1.5}
            strokeLinejoin="round"
          />
          <Ellipse
            cx={61}
            cy={14}
            rx={18}
            ry={4}
            fill={T.secondaryLight}
            stroke={T.secondary}
            strokeWidth={1.5}
          />
        </G>
      )}
    </G>
  );
}
