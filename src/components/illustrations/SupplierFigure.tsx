import { Circle, G, Path, Rect } from 'react-native-svg';
import { IllustrationTokens as T } from './tokens';

interface Props {
  x?: number;
  y?: number;
  scale?: number;
  withBoxes?: boolean;
}

export function SupplierFigure({ x = 150, y = 128, scale = 1, withBoxes = true }: Props) {
  return (
    <G transform={`translate(${x} ${y}) scale(${scale})`}>
      <Rect
        x={-28}
        y={2}
        width={56}
        height={82}
        rx={18}
        fill={T.accentLight}
        stroke={T.accent}
        strokeWidth={1.8}
      />
      <Rect x={-9} y={8} width={18} height={70} rx={7} fill={T.surface} />
      <Circle cx={0} cy={-17} r={20} fill={T.skinShadow} />
      <Path d="M-20 -18c-2 -14 8 -22 20 -22s22 8 20 22c-4 -7 -10 -9 -20 -9s-16 2 -20 9z" fill={T.hair} />
      <Circle cx={-7} cy={-15} r={2.2} fill={T.hair} />
      <Circle cx={7} cy={-15} r={2.2} fill={T.hair} />
      <Rect x={-38} y={10} width={12} height={48} rx={6} fill={T.accent} />
      <Rect x={26} y={10} width={12} height={48} rx={6} fill={T.accent} />
      {withBoxes && (
        <G strokeWidth={1.5} strokeLinejoin="round">
          <Rect x={40} y={38} width={40} height={28} rx={4} fill={T.primaryLight} stroke={T.primary} />
          <Path d="M38 40l22 -9l22 9z" fill={T.surface} stroke={T.primary} />
          <Rect
            x={46}
            y={11}
            width={28}
            height={20}
            rx={4}
            fill={T.secondaryLight}
            stroke={T.secondary}
            opacity={0.9}
          />
        </G>
      )}
    </G>
  );
}
