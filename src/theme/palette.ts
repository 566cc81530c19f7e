/** The brand palette. Screens read the semantic names of `Colors`; the palette is for brand surfaces. */
export const Brand = {
  primary: '#0284c7',
  primaryDark: '#0369a1',
  primaryLight: '#e0f2fe',
  primaryDeep: '#075985',
  primaryAccent: '#38bdf8',
  primaryGlow: '#0ea5e9',
  primarySoft: '#7dd3fc',
  secondary: '#0F172A',
  surface: '#FFFFFF',
  surfaceVariant: '#F8FAFC',
  onSurface: '#0F172A',
  onSurfaceMuted: '#64748B',
  onSurfaceHint: '#94A3B8',
  outline: '#E2E8F0',
  outlineStrong: '#CBD5E1',
  error: '#EF4444',
  errorContainer: '#FEF2F2',
  onError: '#FFFFFF',
  success: '#22C55E',
  successContainer: '#F0FDF4',
  onSuccess: '#FFFFFF',
  warning: '#F59E0B',
  warningContainer: '#FFFBEB',
  onWarning: '#FFFFFF',
  info: '#0284c7',
  infoContainer: '#e0f2fe',
  overlay: 'rgba(0,0,0,0.45)',
  splashBg: '#f0f9ff',
  primaryTintBorder: 'rgba(2,132,199,0.32)',
  primaryShadow: '#0c4a6e',
  neutral600: '#475569',
  neutral500: '#64748B',
  neutral400: '#94A3B8',
  neutral200: '#E2E8F0',
  neutral100: '#F1F5F9',
  reportsRouteTint: '#1E293B',
} as const;

/** Light to deep. */
export const BRAND_PRIMARY_GRADIENT = [Brand.primaryAccent, Brand.primary, Brand.primaryDeep] as const;

/** The header's colour for each path. */
export const THEME_BY_ROUTE = {
  default: Brand.primary,
  '/': Brand.primary,
  '/orders': Brand.secondary,
  '/reports': Brand.reportsRouteTint,
  '/profile': Brand.surfaceVariant,
  '/settings': Brand.surfaceVariant,
  '/menu-manage': Brand.surfaceVariant,
} as const;
