/*
 * Shows a stock status as a small coloured label. The status picks an entry of `LOOKS`, whose
 * colours go straight into the style and whose label is a key into the translations.
 */
import { type StyleProp, StyleSheet, Text, type TextStyle } from 'react-native';
import type { MenuItemStockStatus } from '@/domain/menu/stockStatus';
import { useTranslation } from '@/i18n';
import { Colors, FontWeight, Frame, Type } from '@/theme';

/**
 * Needs an entry for each status except 'paused', which is turned away before the lookup. `as
 * const` keeps the labels as exact strings, so that TypeScript can check `t[label]`.
 */
const LOOKS = {
  in_stock: {
    label: 'inventoryStockIn',
    backgroundColor: '#ecfdf5',
    color: '#047857',
    borderColor: '#bbf7d0',
  },
  low: {
    label: 'inventoryStockLow',
    backgroundColor: Colors.warningBg,
    color: '#b45309',
    borderColor: '#fde68a',
  },
  blocked: {
    label: 'inventoryStockBlocked',
    backgroundColor: Colors.errorBg,
    color: '#b91c1c',
    borderColor: '#fecaca',
  },
} as const;

interface Props {
  status: MenuItemStockStatus | null;
  style?: StyleProp<TextStyle>;
}

/** Empty for a dish that is merely paused, or where ingredients aren't counted. A single view: every card has one. */
export function ItemStockBadge({ status, style }: Props) {
  const { t } = useTranslation();
  if (!status || status === 'paused') return null;
  // Takes the label out, so that `look` holds nothing but style properties.
  const { label, ...look } = LOOKS[status];
  return (
    <Text maxFontSizeMultiplier={1.2} accessibilityLabel={t[label]} style={[styles.badge, look, style]}>
      {`•  ${t[label]}`}
    </Text>
  );
}

const styles = StyleSheet.create({
  badge: {
    ...Frame.lg,
    ...Type.caption,
    alignSelf: 'flex-start',
    overflow: 'hidden',
    paddingVertical: 2,
    paddingHorizontal: 8,
    fontWeight: FontWeight.bold,
  },
});
