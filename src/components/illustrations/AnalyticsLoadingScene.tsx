/*
 * Composes the picture for analytics that are loading: a card with a bar chart, three dots of
 * rising opacity and a manager with a tablet. Later elements paint over earlier ones, so
 * background and shadow come first. Nothing moves in here; `AppIllustration` wraps the scene in a
 * pulse.
 */
import { Circle, G, Path, Rect } from 'react-native-svg';
import { IllustrationCanvas, useGradientFill } from './IllustrationCanvas';
import { ManagerFigure } from './ManagerFigure';
import { AmbientOrb, Floor, SceneShadow } from './parts';
import { type SceneProps, sceneHeight, IllustrationTokens as T } from './tokens';

export function AnalyticsLoadingScene({ width = T.size.md, height = sceneHeight(width) }: SceneProps) {
  return (
    <IllustrationCanvas width={width} height={height}>
      <AmbientOrb cx={88} cy={78} r={58} fill={T.primaryLight} opacity={1} />
      <Floor y={188} />
      <SceneShadow cx={190} cy={214} rx={88} />
      <ChartCard />
      <G fill={T.primary}>
        <Circle cx={128} cy={196} r={4} opacity={0.5} />
        <Circle cx={141} cy={196} r={4} opacity={0.75} />
        <Circle cx={154} cy={196} r={4} />
      </G>
      <ManagerFigure x={210} y={118} scale={0.95} />
    </IllustrationCanvas>
  );
}

function ChartCard() {
  // Has to be called in a component below the canvas. In the scene itself the hook would miss the
  // canvas's scope, and the fill would point to an id that doesn't exist.
  const gradient = useGradientFill('primary');
  // The heights also serve as React keys, so no two bars may be equally high. Each bar stands on y
  // = 172: the first, 22 high, starts at y = 150.
  const bars = [
    { height: 22, fill: T.primaryLight },
    { height: 32, fill: gradient, opacity: 0.85 },
    { height: 18, fill: T.primaryLight },
    { height: 28, fill: gradient, opacity: 0.7 },
  ];
  return (
    <G>
      <Path d="M66 182l-6 24M112 182l6 24" stroke={T.outline} strokeWidth={5} strokeLinecap="round" />
      <Rect
        x={46}
        y={120}
        width={112}
        height={64}
        rx={12}
        fill={T.surface}
        stroke={T.outline}
        strokeWidth={1.5}
      />
      {bars.map(({ height, ...look }, index) => (
        <Rect key={height} x={62 + index * 22} y={172 - height} width={14} height={height} rx={4} {...look} />
      ))}
    </G>
  );
}
