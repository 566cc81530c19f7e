import { createContext, useContext } from 'react';
import { getAuthSystemColorScheme } from '@/screens/auth/systemColorScheme';
import { Brand, FontWeight } from '@/theme';

interface AuthPalette {
  isDark: boolean;
  /** The accent. */
  primary: string;
  pageGradientTop: string;
  pageGradientMid: string;
  pageGradientBottom: string;
  /** Flat pages, such as the legal documents. */
  pageBg: string;
  /** Surfaces that stand out from the page. */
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

/** Set by a surface that has the same colours in both schemes: what lies on it uses these. */
export const AuthSurfaceContext = createContext<AuthPalette | null>(null);

/** The surrounding surface's palette; without one, by the colour scheme that the device had when the app started. */
export function useAuthPremiumTheme(): AuthPalette {
  const surface = useContext(AuthSurfaceContext);
  return surface ?? (getAuthSystemColorScheme() === 'dark' ? AuthPremiumDarkColors : AuthPremiumColors);
}

/** One font for each weight. Don't add a `fontWeight`: the device would thicken the bold letters once more. */
export const AuthFont = {
  regular: 'PlusJakartaSans_400Regular',
  medium: 'PlusJakartaSans_500Medium',
  bold: 'PlusJakartaSans_700Bold',
} as const;

/** For texts that may be Hindi. The fonts above lack its letters, and what replaces them is bold only by its weight. */
export const faceFor = (words: string, weight: keyof typeof AuthFont) =>
  /[\u0900-\u097f]/.test(words) ? { fontWeight: FontWeight[weight] } : { fontFamily: AuthFont[weight] };

/** Press feedback on Android. */
export const authRipplePrimary = { color: 'rgba(255,255,255,0.22)' };
export const authRippleLink = { color: 'rgba(2,132,199,0.14)' };
export const authRippleIcon = { color: 'rgba(15,23,42,0.06)' };
export const authRippleNeutral = { color: 'rgba(15,23,42,0.05)' };
