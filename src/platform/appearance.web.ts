import { Appearance } from 'react-native';
import type { AppearanceModule } from './types';

export const appearance: AppearanceModule = {
  systemScheme: () => (Appearance.getColorScheme() === 'dark' ? 'dark' : 'light'),
  // A browser build draws in light colours anyway; react-native-web has no operation for it.
  forceLight: () => {},
};
