import { useState } from 'react';
import type { RawMaterial } from '@/domain/inventory/types';

/**
 * The ingredient beside a tablet's list. It changes only with a tap, the search or the category. One that leaves "Low Stock"
 * because the user has just added to it stays: else his next tap would add to another ingredient.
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
