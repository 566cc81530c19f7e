import { Platform, type ViewStyle } from 'react-native';

/** A light spot at `at` that fades out towards the view's edges. The style's name differs in browsers. */
export function softLight(rgb: string, opacity: number, at = 'center'): ViewStyle {
  const size = at === 'center' ? 'closest-side' : 'farthest-side';
  const css = `radial-gradient(ellipse ${size} at ${at}, rgba(${rgb}, ${opacity}), rgba(${rgb}, 0))`;
  return Platform.OS === 'web'
    ? ({ backgroundImage: css } as ViewStyle)
    : { experimental_backgroundImage: css };
}
