import { Circle, G, Path, Rect } from 'react-native-svg';
import { ChefFigure } from './ChefFigure';
import { IllustrationCanvas } from './IllustrationCanvas';
import { AmbientOrb, CounterSurface, SceneShadow } from './parts';
import { type SceneProps, sceneHeight, IllustrationTokens as T } from './tokens';

/** The chef cooking at the counter. The only scene with a drawing of its own for a backdrop in the brand's colour. */
export function SplashChefSetupScene({
  width = T.size.lg,
  height = sceneHeight(width),
  variant = 'onPrimary',
}: SceneProps) {
  return (
    <IllustrationCanvas width={width} height={height} variant={variant}>
      {variant !== 'onPrimary' && (
        <>
          <AmbientOrb cx={78} cy={72} r={62} fill={T.primaryLight} />
          <AmbientOrb cx={254} cy={64} r={38} fill={T.secondaryLight} opacity={0.45} />
        </>
      )}
      <SceneShadow cx={160} cy={226} rx={92} />
      <CounterSurface />
      <Rect x={66} y={134} width={52} height={36} rx={9} fill={T.uniformLight} />
      <Rect x={60} y={129} width={64} height={9} rx={4.5} fill={T.outline} />
      <G opacity={0.6} fill="none" stroke="#FFFFFF" strokeWidth={4} strokeLinecap="round">
        <Path d="M82 120c-7 -9 7 -14 0 -24c-5 -7 2 -11 2 -15" strokeOpacity={0.7} />
        <Path d="M102 120c-7 -9 7 -14 0 -24c-5 -7 2 -11 2 -15" strokeOpacity={0.5} />
      </G>
      <Circle cx={262} cy={70} r={7} fill={T.accent} opacity={0.85} />
      <Circle cx={40} cy={112} r={5.5} fill={T.secondary} opacity={0.85} />
      <Circle cx={236} cy={112} r={4} fill={T.primary} opacity={0.85} />
      <ChefFigure x={160} y={118} scale={1.05} pose="cooking" variant={variant} />
    </IllustrationCanvas>
  );
}
