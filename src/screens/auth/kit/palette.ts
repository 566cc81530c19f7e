import { createContext, useContext } from 'react';
import { getAuthSystemColorScheme } from '@/screens/auth/systemColorScheme';
import { Brand, FontWeight } from '@/theme';

/** What the signed-out screens are drawn with. */
interface AuthPalette {
  isDark: boolean;
  /** The accent. */
  primary: string;
  pageGradientTop: string;
  pageGradientMid: string;
  pageGradientBottom: string;
  /** Flat pages, such as the legal documents. */
  pageBg: string;
  /** What lies on a page and rises from it. */
  pageBgLift: string;
  inputFill: string;
  inputSurface: string;
  inputBorder: string;
  inputBorderFocused: string;
  errorBorder: string;
  errorSurface: string;
  errorText: string;
  hairline: string;
  heading: string;
  body: string;
  bodyStrong: string;
  bodyMuted: string;
  placeholder: string;
  cardBorder: string;
  cardSurface: string;
  segmentTrack: string;
}

export const AuthPremiumColors: AuthPalette = {
  isDark: false,
  primary: Brand.primary,
  pageGradientTop: '#F8FAFC',
  pageGradientMid: '#F8FAFC',
  pageGradientBottom: '#F1F5F9',
  pageBg: Brand.surfaceVariant,
  pageBgLift: Brand.surface,
  inputFill: Brand.surface,
  inputSurface: Brand.surface,
  inputBorder: Brand.outline,
  inputBorderFocused: Brand.primary,
  errorBorder: '#F87171',
  errorSurface: '#FEF2F2',
  errorText: '#DC2626',
  hairline: Brand.outline,
  heading: Brand.onSurface,
  body: Brand.onSurfaceMuted,
  bodyStrong: Brand.neutral600,
  bodyMuted: Brand.onSurfaceMuted,
  placeholder: Brand.onSurfaceHint,
  cardBorder: Brand.outline,
  cardSurface: Brand.surface,
  segmentTrack: '#E2E8F0',
};

const AuthPremiumDarkColors: AuthPalette = {
  isDark: true,
  primary: Brand.primaryAccent,
  pageGradientTop: Brand.primaryShadow,
  pageGradientMid: Brand.secondary,
  pageGradientBottom: '#020617',
  pageBg: Brand.secondary,
  pageBgLift: '#1e293b',
  inputFill: '#1e293b',
  inputSurface: '#1e293b',
  inputBorder: '#334155',
  inputBorderFocused: Brand.primaryAccent,
  errorBorder: '#F87171',
  errorSurface: '#3f1d24',
  errorText: '#FCA5A5',
  hairline: '#334155',
  heading: '#f8fafc',
  body: '#cbd5e1',
  bodyStrong: '#cbd5e1',
  bodyMuted: '#94a3b8',
  placeholder: '#64748b',
  cardBorder: '#334155',
  cardSurface: 'rgba(30, 41, 59, 0.95)',
  segmentTrack: '#0f172a',
};

/** A surface that keeps its own colours in both schemes gives them to everything that lies on it. */
export const AuthSurfaceContext = createContext<AuthPalette | null>(null);

/** The palette of the surface around it, else the one for the device's colour scheme when the app started. */
export function useAuthPremiumTheme(): AuthPalette {
  const surface = useContext(AuthSurfaceContext);
  return surface ?? (getAuthSystemColorScheme() === 'dark' ? AuthPremiumDarkColors : AuthPremiumColors);
}

/** One face for each weight: naming a weight beside it would thicken the letters once more. */
export const AuthFont = {
  regular: 'PlusJakartaSans_400Regular',
  medium: 'PlusJakartaSans_500Medium',
  bold: 'PlusJakartaSans_700Bold',
} as const;

/**
 * For words that may be Hindi. The faces above have no such letters, and those that the device puts in their place are
 * never bold.
 */
export const faceFor = (words: string, weight: keyof typeof AuthFont) =>
  /[\u0900-\u097f]/.test(words) ? { fontWeight: FontWeight[weight] } : { fontFamily: AuthFont[weight] };

/** Press feedback on Android. */
export const authRipplePrimary = { color: 'rgba(255,255,255,0.22)' };
export const authRippleLink = { color: 'rgba(2,132,199,0.14)' };
export const authRippleIcon = { color: 'rgba(15,23,42,0.06)' };
export const authRippleNeutral = { color: 'rgba(15,23,42,0.05)' };
