import { findMaterials } from '@/domain/inventory/findMaterials';
import type { HubStats } from '@/domain/inventory/stockHealth';
import { isMaterialLowStock } from '@/domain/inventory/stockRules';
import type { RawMaterial } from '@/domain/inventory/types';

export type HubCategory = keyof HubStats['categoryCounts'];

export interface HubFilter {
  search: string;
  category: HubCategory;
}

export const categories: readonly { value: HubCategory; label: string; tone?: 'warning' }[] = [
  { value: 'ALL', label: 'All' },
  { value: 'KITCHEN', label: 'Kitchen' },
  { value: 'GROCERY', label: 'Grocery' },
  { value: 'READY_TO_SELL', label: 'Ready Mix' },
  { value: 'LOW', label: 'Low Stock', tone: 'warning' },
];

export function filterMaterials(
  materials: readonly RawMaterial[],
  { search, category }: HubFilter,
): readonly RawMaterial[] {
  const found = findMaterials(materials, search);
  if (category === 'ALL') return found;
  if (category === 'LOW') return found.filter(isMaterialLowStock);
  return found.filter((material) => (material.category || 'KITCHEN') === category);
}
