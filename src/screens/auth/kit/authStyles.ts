/*
 * Holds the styles that the sign-in components share, with a notice text and an icon colour beside
 * them. A factory builds the sheet from a theme's colours, and one call at the end makes the
 * instance that the components import. The factory's argument colours the links, the review notice
 * and the error box. Headings and muted texts take the fixed light palette instead, because they
 * lie on the white sheet and would be hard to read there in a dark scheme's light colours.
 */
import { StyleSheet } from 'react-native';
import { Brand, Colors, type ThemeColors } from '@/theme';
import { AuthFont, AuthPremiumColors } from './palette';

/** Shown after a registration when the server's answer has no text. */
export const DEFAULT_REGISTRATION_REVIEW_MESSAGE =
  'Your account has been submitted for review. You can sign in after an administrator approves your registration.';

/**
 * Kept outside the sheet because an icon takes its colour as a prop, not from a style.
 */
export const AUTH_SCREEN = { icon: Brand.onSurfaceMuted } as const;

/** The styles of the sign-in screen. Its sheet is white in the dark colour scheme too, with all that lies on it. */
export const createAuthPremiumStyles = (colors: ThemeColors) =>
  StyleSheet.create({
    authSheet: {
      paddingHorizontal: 20,
      paddingTop: 22,
      paddingBottom: 20,
      borderWidth: 1,
      borderColor: Brand.outline,
      borderRadius: 28,
      backgroundColor: 'rgba(255, 255, 255, 0.92)',
      boxShadow: '0 16px 40px rgba(12, 74, 110, 0.14)',
    },
    authSheetSignIn: { paddingTop: 18 },
    sheetHeader: { gap: 4, marginBottom: 16 },
    sheetTitle: { fontFamily: AuthFont.bold, fontSize: 20, color: AuthPremiumColors.heading },
    sheetSub: {
      fontFamily: AuthFont.regular,
      fontSize: 13,
      lineHeight: 19,
      color: AuthPremiumColors.bodyMuted,
    },
    segmentedWrap: { marginBottom: 18 },

    reviewNotice: {
      gap: 8,
      padding: 16,
      borderRadius: 18,
      backgroundColor: colors.warningBg,
    },
    reviewNoticeTitle: { fontFamily: AuthFont.bold, fontSize: 16, color: colors.textPrimary },
    reviewNoticeBody: {
      fontFamily: AuthFont.regular,
      fontSize: 14,
      lineHeight: 21,
      color: colors.textSecondary,
    },
    reviewNoticeDismiss: {
      alignSelf: 'flex-end',
      minHeight: 44,
      paddingHorizontal: 20,
      justifyContent: 'center',
      borderRadius: 22,
      overflow: 'hidden',
      backgroundColor: Brand.primaryLight,
    },
    reviewNoticeDismissText: { fontFamily: AuthFont.bold, fontSize: 15, color: colors.primary },

    errorBox: {
      flexDirection: 'row',
      gap: 10,
      padding: 12,
      marginBottom: 16,
      borderRadius: 14,
      backgroundColor: colors.errorBg,
    },
    errorText: {
      flex: 1,
      fontFamily: AuthFont.medium,
      fontSize: 14,
      lineHeight: 20,
      color: colors.badge.error.text,
    },

    formFlow: { marginBottom: 4 },
    formFlowSignIn: { marginBottom: 0 },
    ctaWrap: { marginTop: 6 },
    forgotRow: { flexDirection: 'row', justifyContent: 'flex-end', marginTop: -8 },
    forgotPress: { marginRight: -8 },
    forgotText: { fontFamily: AuthFont.medium, fontSize: 14, color: colors.primary },
    backStepRow: { flexDirection: 'row', marginLeft: -12, marginTop: -12, marginBottom: 2 },
    backLinkText: { fontFamily: AuthFont.medium, fontSize: 14, color: AuthPremiumColors.bodyMuted },

    switchAuthRow: {
      marginBottom: -12,
      flexDirection: 'row',
      flexWrap: 'wrap',
      alignItems: 'center',
      justifyContent: 'center',
    },
    switchAuthText: {
      fontFamily: AuthFont.regular,
      fontSize: 13,
      // So high that the link is clear of the button above when it wraps to a second line.
      lineHeight: 32,
      color: AuthPremiumColors.bodyMuted,
    },
    switchAuthLink: { fontFamily: AuthFont.bold, fontSize: 13, color: colors.primary },

    legalFooter: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center' },
    legalFooterHit: { paddingHorizontal: 10 },
    legalFooterLink: { fontFamily: AuthFont.medium, fontSize: 14, color: colors.primary },
    legalFooterDot: { fontSize: 14, color: AuthPremiumColors.bodyMuted },
  });

/**
 * Built once when the module loads, so the components share one set of style objects and none
 * builds a sheet while rendering. The colours are those that `Colors` holds at that moment; later
 * changes to it don't reach these styles. Code that needs another theme's colours has to call the
 * factory with them and should keep the result, since each call creates a whole new sheet.
 */
export const authStyles = createAuthPremiumStyles(Colors);
