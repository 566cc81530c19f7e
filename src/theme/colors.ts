/*
 * Gives each role a colour plays on screen its value, mostly from the brand palette, so a changed
 * palette entry reaches all roles built on it: `surface`, `card` and `textInverse` move together.
 * The texts of the success, error and warning badges are literals and stay as they are when the
 * palette changes.
 */
import { Brand } from './palette';

/** Colours by meaning. There is one light theme; nothing changes this map at run time. */
export const Colors = {
  primary: Brand.primary,
  primaryPressed: Brand.primaryDark,
  primarySubtle: Brand.primaryLight,
  background: Brand.surfaceVariant,
  backgroundAlt: Brand.surfaceVariant,
  surfaceMuted: Brand.neutral100,
  surface: Brand.surface,
  card: Brand.surface,
  overlay: Brand.overlay,
  textPrimary: Brand.onSurface,
  textSecondary: Brand.onSurfaceMuted,
  textHint: Brand.onSurfaceHint,
  textInverse: Brand.surface,
  textLink: Brand.primary,
  textMutedStrong: Brand.neutral600,
  error: Brand.error,
  errorBg: Brand.errorContainer,
  success: Brand.success,
  successBg: Brand.successContainer,
  warning: Brand.warning,
  warningBg: Brand.warningContainer,
  info: Brand.info,
  infoBg: Brand.infoContainer,
  border: Brand.outline,
  borderStrong: Brand.outlineStrong,
  divider: Brand.outline,
  disabled: Brand.onSurfaceHint,
  disabledBg: Brand.surfaceVariant,
  primaryTintBorder: Brand.primaryTintBorder,
  badge: {
    success: { bg: Brand.successContainer, text: '#166534' },
    error: { bg: Brand.errorContainer, text: '#991B1B' },
    warning: { bg: Brand.warningContainer, text: '#92400E' },
    info: { bg: Brand.infoContainer, text: Brand.primaryDark },
    neutral: { bg: Brand.surfaceVariant, text: Brand.onSurfaceMuted },
  },
} as const;

/**
 * Both maps are `as const`, so each colour is a literal type: `primary` accepts '#0284c7' and no
 * other string. A second theme with other values would not fit this type, nor the context built on
 * it.
 */
export type ThemeColors = typeof Colors;
