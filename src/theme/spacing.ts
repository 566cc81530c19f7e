/** Spacing on a grid of 4 points: key × 4. */
export const Space = {
  0: 0,
  0.5: 2,
  1: 4,
  1.5: 6,
  2: 8,
  2.5: 10,
  3: 12,
  4: 16,
  5: 20,
  6: 24,
  8: 32,
  10: 40,
  12: 48,
  16: 64,
} as const;

export const Layout = {
  screenPaddingH: 16,
  screenPaddingV: 20,
  cardPadding: 16,
  cardRadius: 12,
  sheetRadius: 20,
  inputHeight: 52,
  minTapTarget: 48,
  iconButtonSize: 48,
  /** Width of a one-point border or rule. */
  divider: 1,
} as const;

export const BorderRadius = { xs: 4, sm: 8, md: 12, lg: 16, xl: 20, full: 9999 } as const;
