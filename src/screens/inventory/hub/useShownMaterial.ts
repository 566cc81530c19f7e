import { useState } from 'react';
import type { RawMaterial } from '@/domain/inventory/types';

/**
 * Which ingredient stands beside a tablet's list. Only another search or category moves it: one that leaves "Low Stock"
 * because somebody adds to it stays, or the next tap would add to another.
 */
export function useShownMaterial(
  all: readonly RawMaterial[],
  found: readonly RawMaterial[],
  /** Search and category. */
  filter: string,
) {
  const [shown, setShown] = useState({ id: '', filter });
  const isThere = (materials: readonly RawMaterial[]) => materials.some(({ _id }) => _id === shown.id);
  const isAnotherFilter = shown.filter !== filter;
  if (isAnotherFilter || (found.length > 0 && !isThere(all))) {
    setShown({ id: isThere(found) ? shown.id : (found[0]?._id ?? ''), filter });
  }
  return {
    shown: all.find(({ _id }) => _id === shown.id),
    show: ({ _id }: RawMaterial) => setShown({ id: _id, filter }),
  };
}
