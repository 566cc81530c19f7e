import { StatTiles } from '@/components/StatTiles';
import { useThemeColors } from '@/theme';

interface Props {
  items: readonly { label: string; value: string | number; tone?: 'primary' | 'warning' }[];
}

export function InventoryStatStrip({ items }: Props) {
  const colors = useThemeColors();
  const inks = { primary: colors.primary, warning: colors.badge.warning.text };
  return (
    <StatTiles
      stats={items.map(({ label, value, tone }) => ({
        label,
        value: String(value),
        color: tone && inks[tone],
      }))}
    />
  );
}
