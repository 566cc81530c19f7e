/*
 * Hands the one colour map to components through a React context whose default is that same map,
 * so `useThemeColors` also works outside a provider.
 */
import { createContext, type ReactNode, useContext } from 'react';
import { Colors, type ThemeColors } from './colors';

export const ThemeContext = createContext<ThemeColors>(Colors);

export function ThemeProvider({ children }: { children: ReactNode }) {
  return <ThemeContext.Provider value={Colors}>{children}</ThemeContext.Provider>;
}

export function useThemeColors(): ThemeColors {
  return useContext(ThemeContext);
}
