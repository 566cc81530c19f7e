export { Box, Frame, FramedInput, NoOutline } from './box';
export { Colors, type ThemeColors } from './colors';
export { IconSize, PosIcons } from './icons';
export { BRAND_PRIMARY_GRADIENT, Brand, THEME_BY_ROUTE } from './palette';
export { PosBilling } from './posBilling';
export { BorderRadius, Layout, Space } from './spacing';
export { ThemeContext, ThemeProvider, useThemeColors } from './ThemeProvider';
export { FontSize, FontWeight, LineHeight, Type } from './typography';
