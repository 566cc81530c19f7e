import { createContext, type ReactNode, useContext, useId } from 'react';
import Svg, { LinearGradient, Rect, Stop } from 'react-native-svg';
import { type IllustrationVariant, IllustrationTokens as T } from './tokens';

interface Props {
  width: number;
  height: number;
  viewBox?: string;
  variant?: IllustrationVariant;
  children?: ReactNode;
}

/**
 * Added to the ids of the gradients. In a browser all drawings on the page share their ids, so one would use the
 * gradient of another; and if that one is hidden, nothing is painted.
 */
const GradientScope = createContext('');

type Gradient = 'bg' | 'primary' | 'secondary' | 'accent';

const gradientId = (scope: string, gradient: Gradient) => `tavol-${gradient}-grad${scope}`;

/** The fill of a shape that is drawn inside an `IllustrationCanvas`. */
export function useGradientFill(gradient: Gradient): string {
  return `url(#${gradientId(useContext(GradientScope), gradient)})`;
}

/** The surface of every scene: the gradients, a soft card as background, and the scene's layers on it. */
export function IllustrationCanvas({ width, height, viewBox = T.viewBox, variant, children }: Props) {
  const scope = useId();
  const card =
    variant === 'onPrimary' ? ['rgba(255,255,255,0.14)', 'rgba(255,255,255,0.04)'] : [T.bg, T.bgDeep];
  const gradient = (name: Gradient, x2: string, [from, to]: readonly (string | undefined)[]) => (
    <LinearGradient id={gradientId(scope, name)} x1="0" y1="0" x2={x2} y2="1">
      <Stop offset="0" stopColor={from} />
      <Stop offset="1" stopColor={to} />
    </LinearGradient>
  );
  return (
    <GradientScope.Provider value={scope}>
      <Svg width={width} height={height} viewBox={viewBox} accessibilityRole="image">
        {gradient('bg', '0', card)}
        {gradient('primary', '1', [T.primary, T.primaryDark])}
        {gradient('secondary', '1', [T.secondary, T.secondaryDark])}
        {gradient('accent', '0', [T.accent, '#F59E0B'])}
        <Rect width={320} height={240} rx={24} fill={`url(#${gradientId(scope, 'bg')})`} />
        {children}
      </Svg>
    </GradientScope.Provider>
  );
}
