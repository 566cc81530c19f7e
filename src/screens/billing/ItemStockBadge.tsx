import { Pill } from '@/components/Pill';
import type { MenuItemStockStatus } from '@/domain/menu/stockStatus';
import { useTranslation } from '@/i18n';

const LOOKS = {
  in_stock: { label: 'inventoryStockIn', bg: '#ecfdf5', fg: '#047857', border: '#bbf7d0' },
  low: { label: 'inventoryStockLow', bg: '#fffbeb', fg: '#b45309', border: '#fde68a' },
  blocked: { label: 'inventoryStockBlocked', bg: '#fef2f2', fg: '#b91c1c', border: '#fecaca' },
} as const;

/** Nothing for a dish that is only paused, nor where nobody counts ingredients. */
export function ItemStockBadge({ status }: { status: MenuItemStockStatus | null }) {
  const { t } = useTranslation();
  if (!status || status === 'paused') return null;
  const { label, ...look } = LOOKS[status];
  return <Pill dot label={t[label]} look={look} />;
}
