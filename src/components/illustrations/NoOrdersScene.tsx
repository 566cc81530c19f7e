/*
 * Composes a still scene from shared parts at fixed coordinates in a 320 × 240 space, so width and
 * height only size the canvas; a width of 240 given alone yields a height of 180.
 */
import { Circle, Path, Rect } from 'react-native-svg';
import { ChefFigure } from './ChefFigure';
import { IllustrationCanvas } from './IllustrationCanvas';
import { AmbientOrb, CounterSurface, Floor, SceneShadow } from './parts';
import { type SceneProps, sceneHeight, IllustrationTokens as T } from './tokens';

/** The chef waiting at an empty counter. */
export function NoOrdersScene({ width = T.size.md, height = sceneHeight(width) }: SceneProps) {
  // SVG paints in source order, so moving an element changes what covers what. The card reaches
  // down to 128 + 54 = 182 and has to follow the counter, whose top is at 170, or its foot would
  // be hidden. The round badge is centred on the card's upper right corner, at 216 + 44 = 260.
  return (
    <IllustrationCanvas width={width} height={height}>
      <AmbientOrb cx={84} cy={76} r={60} fill={T.primaryLight} opacity={1} />
      <Floor y={196} />
      <SceneShadow cx={160} cy={227} rx={138} ry={9} />
      <CounterSurface y={170} />
      <Rect
        x={216}
        y={128}
        width={44}
        height={54}
        rx={7}
        fill={T.surface}
        stroke={T.outline}
        strokeWidth={1.5}
      />
      <Rect x={224} y={148} width={28} height={4} rx={2} fill={T.outlineSoft} />
      <Rect x={224} y={158} width={18} height={4} rx={2} fill={T.outlineSoft} />
      <Circle cx={260} cy={128} r={12} fill={T.accentLight} stroke={T.accent} strokeWidth={1.5} />
      <Path
        d="M254.5 128l4 4l7 -7"
        stroke={T.accent}
        strokeWidth={2.5}
        strokeLinecap="round"
        strokeLinejoin="round"
        fill="none"
      />
      <ChefFigure x={148} y={122} pose="waiting" />
    </IllustrationCanvas>
  );
}
