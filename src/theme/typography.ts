/**
 * Sizes, weights and line-height factors, which `textStyle` combines into the ready text styles of
 * `Type`.
 */
export const FontSize = {
  xs: 12,
  sm: 13,
  base: 14,
  md: 15,
  lg: 16,
  xl: 18,
  '2xl': 20,
  '3xl': 24,
  display: 32,
} as const;

export const FontWeight = { regular: '400', medium: '500', bold: '700' } as const;

/** To be multiplied with the font size. */
export const LineHeight = { tight: 1.2, normal: 1.5, relaxed: 1.7 } as const;

/**
 * Turns the factor into whole points: 15 × 1.5 = 22.5 becomes 23, and 13 × 1.4 = 18.2 becomes 18.
 */
const textStyle = (fontSize: number, fontWeight: '400' | '500' | '700', factor: number) => ({
  fontSize,
  fontWeight,
  lineHeight: Math.round(fontSize * factor),
});

/**
 * The headings from `h2` down, the body styles, `label` and `caption` are tested for room for
 * Hindi signs, so a smaller factor there can cut letters off. `display`, `h1` and the amounts are
 * tighter and not among the tested styles.
 */
export const Type = {
  display: textStyle(FontSize.display, FontWeight.bold, LineHeight.tight),
  h1: textStyle(FontSize['3xl'], FontWeight.bold, LineHeight.tight),
  h2: textStyle(FontSize['2xl'], FontWeight.medium, 1.3),
  h3: textStyle(FontSize.xl, FontWeight.medium, 1.4),
  bodyLg: textStyle(FontSize.lg, FontWeight.regular, LineHeight.normal),
  body: textStyle(FontSize.base, FontWeight.regular, LineHeight.normal),
  bodyMd: textStyle(FontSize.md, FontWeight.medium, LineHeight.normal),
  label: textStyle(FontSize.sm, FontWeight.medium, 1.4),
  caption: textStyle(FontSize.xs, FontWeight.regular, 1.4),
  amount: textStyle(FontSize.display, FontWeight.bold, 1.1),
  amountSm: textStyle(FontSize.xl, FontWeight.bold, LineHeight.tight),
};
