/*
 * Turns figures into the strings and colours that the shared tiles take. A figure without a tone
 * is passed on with no colour.
 */
import { StatTiles } from '@/components/StatTiles';
import { Colors } from '@/theme';

interface Props {
  items: readonly { label: string; value: string | number; tone?: 'primary' | 'warning' }[];
}

export function InventoryStatStrip({ items }: Props) {
  const inks = { primary: Colors.primary, warning: Colors.badge.warning.text };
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
