/*
 * Draws a cooking scene whose background depends on `variant`, which is also handed to the canvas
 * and the chef so that all three agree. Pot, steam and vegetables look the same in both variants.
 * They are placed for the counter's default height, and the chef is painted last, over everything
 * else.
 */
import { Circle, G, Path, Rect } from 'react-native-svg';
import { ChefFigure } from './ChefFigure';
import { IllustrationCanvas } from './IllustrationCanvas';
import { AmbientOrb, CounterSurface, Floor, SceneShadow } from './parts';
import { type SceneProps, sceneHeight, IllustrationTokens as T } from './tokens';

/** The chef cooking at the counter. The only scene that is drawn differently on the brand's colour (`onPrimary`). */
export function SplashChefSetupScene({
  width = T.size.lg,
  height = sceneHeight(width),
  variant = 'onPrimary',
}: SceneProps) {
  // In `onPrimary` the two orbs are left out and the floor becomes a faint white. Otherwise the
  // spread value is `false`, which adds no props, so the floor keeps its own default fill and
  // opacity. The opacity of the steam's group multiplies that of its strokes: 0.6 × 0.7 gives 0.42
  // for the left wisp and 0.6 × 0.5 gives 0.3 for the right one.
  return (
    <IllustrationCanvas width={width} height={height} variant={variant}>
      {variant !== 'onPrimary' && (
        <>
          <AmbientOrb cx={78} cy={72} r={62} fill={T.primaryLight} opacity={1} />
          <AmbientOrb cx={254} cy={64} r={38} fill={T.secondaryLight} opacity={0.45} />
        </>
      )}
      <Floor y={196} {...(variant === 'onPrimary' && { fill: '#FFFFFF', opacity: 0.08 })} />
      <SceneShadow cx={160} cy={226} rx={140} ry={9} />
      <CounterSurface />
      <Pot />
      <G opacity={0.6} fill="none" stroke="#FFFFFF" strokeWidth={4} strokeLinecap="round">
        <Path d="M82 120c-7 -9 7 -14 0 -24c-5 -7 2 -11 2 -15" strokeOpacity={0.7} />
        <Path d="M102 120c-7 -9 7 -14 0 -24c-5 -7 2 -11 2 -15" strokeOpacity={0.5} />
      </G>
      <Circle cx={262} cy={70} r={7} fill={T.accent} opacity={0.85} />
      <Circle cx={40} cy={112} r={5.5} fill={T.secondary} opacity={0.85} />
      <Circle cx={236} cy={112} r={4} fill={T.primary} opacity={0.85} />
      <Vegetables />
      <ChefFigure x={160} y={118} scale={1.05} pose="cooking" variant={variant} />
    </IllustrationCanvas>
  );
}

/**
 * The body ends at 134 + 27 + 9 = 170, just below the counter's default top of 168, so the pot
 * seems to stand on it. The handles come first because the body covers their inner ends; the rim
 * comes last and hides the body's upper edge.
 */
function Pot() {
  return (
    <G>
      <Path d="M64 146h-3M120 146h2" stroke={T.uniform} strokeWidth={6} strokeLinecap="round" />
      <Path d="M66 134h52v27a9 9 0 0 1 -9 9h-34a9 9 0 0 1 -9 -9z" fill={T.uniformLight} />
      <Path d="M74 144v14" stroke={T.outline} strokeWidth={4} strokeLinecap="round" opacity={0.5} />
      <Rect x={60} y={129} width={64} height={9} rx={4.5} fill={T.outline} />
    </G>
  );
}

/** On a board at the free end of the counter. */
function Vegetables() {
  // The board's lower edge, 164 + 6 = 170, is level with the pot's. The red circle rests on the
  // board, as 155 + 9 = 164. A counter at another height would need all of these moved.
  return (
    <G>
      <Rect x={226} y={164} width={56} height={6} rx={3} fill={T.accent} />
      <Circle cx={241} cy={155} r={9} fill={T.danger} />
      <Path d="M236 147q5 -4 10 0l-5 3z" fill={T.success} />
      <Path d="M254 164c-3 -9 1 -16 8 -18c8 2 12 9 8 18z" fill={T.success} />
      <Path
        d="M262 163v-12M262 157l-4 -4M262 157l4 -4"
        stroke={T.successLight}
        strokeWidth={1.5}
        strokeLinecap="round"
      />
    </G>
  );
}
