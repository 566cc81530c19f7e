import { Circle, G, Path, Rect } from 'react-native-svg';
import { IllustrationTokens as T } from './tokens';

interface Props {
  x?: number;
  y?: number;
  scale?: number;
  withTablet?: boolean;
}

export function ManagerFigure({ x = 168, y = 132, scale = 1, withTablet = true }: Props) {
  return (
    <G transform={`translate(${x} ${y}) scale(${scale})`}>
      <Rect x={-28} y={2} width={56} height={84} rx={18} fill={T.secondary} />
      <Path d="M-13 2h26l-6 78a7 7 0 0 1 -14 0z" fill={T.secondaryLight} />
      <Circle cx={0} cy={-17} r={20} fill={T.skin} />
      <Path
        d="M-21 -12c-4 -18 6 -29 21 -29s25 11 21 29c-4 -3 -6 -7 -7 -12c-10 1 -20 -1 -26 -6c-1 8 -4 14 -9 18z"
        fill={T.hair}
      />
      <Circle cx={-7} cy={-15} r={2.2} fill={T.hair} />
      <Circle cx={7} cy={-15} r={2.2} fill={T.hair} />
      <Path d="M-6 -7Q0 -2 6 -7" stroke={T.hair} strokeWidth={2} strokeLinecap="round" fill="none" />
      <Rect x={-38} y={10} width={12} height={48} rx={6} fill={T.secondaryDark} />
      <Rect x={26} y={10} width={12} height={48} rx={6} fill={T.secondaryDark} />
      {withTablet && (
        <G transform="translate(52 30) rotate(-8)">
          <Rect
            x={-20}
            y={-26}
            width={40}
            height={52}
            rx={6}
            fill={T.surface}
            stroke={T.outline}
            strokeWidth={1.5}
          />
          <Rect x={-15} y={-21} width={30} height={9} rx={3} fill={T.primaryLight} />
          <Rect x={-15} y={-6} width={30} height={4} rx={2} fill={T.outlineSoft} />
          <Rect x={-15} y={2} width={20} height={4} rx={2} fill={T.outlineSoft} />
          <Path
            d="M-5 15l5 5l10 -10"
            stroke={T.success}
            strokeWidth={3}
            strokeLinecap="round"
            strokeLinejoin="round"
            fill="none"
          />
        </G>
      )}
    </G>
  );
}
