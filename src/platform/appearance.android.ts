/*
 * Reads the system's colours, where anything but dark counts as light, and can force light.
 */
import { Appearance } from 'react-native';
import type { AppearanceModule } from './types';

export const appearance: AppearanceModule = {
  systemScheme: () => (Appearance.getColorScheme() === 'dark' ? 'dark' : 'light'),
  forceLight: () => Appearance.setColorScheme('light'),
};
