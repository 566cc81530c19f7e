import { queryOptions, useQuery } from '@tanstack/react-query';
import { changeCachedData } from '@/server/cache/cachedRows';
import { changeRecord } from '@/server/cache/overlay';
import { useAuthStore } from '@/server/session/authStore';
import { restaurantIdOf } from '@/server/session/authUser';
import { shareById } from '@/utils/shareById';
import { rawMaterialAPI } from './api';
import { materialDisplayName } from './stockRules';
import type { RawMaterial } from './types';

/* All ingredients of the restaurant: one query, from which lists, searches, counts, details and pickers take. */

const { compare } = new Intl.Collator(undefined, { sensitivity: 'base', numeric: true });

const byName = (materials: readonly RawMaterial[]): readonly RawMaterial[] =>
  [...materials].sort((one, other) => compare(materialDisplayName(one), materialDisplayName(other)));

export const materialsQuery = (restaurantId: string) =>
  queryOptions({
    queryKey: ['raw-materials', restaurantId],
    queryFn: rawMaterialAPI.getRawMaterials,
    select: byName,
    structuralSharing: shareById,
    // No event tells when orders or other devices change the stock. But the reply is long: don't read it at every turn.
    staleTime: 60_000,
    enabled: restaurantId !== '',
  });

/** `data` is sorted by name. `isWatched`: reads it again and again, for a screen that stays open for hours. */
export function useRawMaterials({ isWatched = false } = {}) {
  const restaurantId = useAuthStore(({ user }) => restaurantIdOf(user));
  return useQuery({ ...materialsQuery(restaurantId), refetchInterval: isWatched && 60_000 });
}

/** Puts the server's newest stock of one ingredient into the list. */
export const showStock = ({ _id, currentStock, unit, updatedAt }: RawMaterial): void =>
  changeCachedData(['raw-materials'], (known) =>
    changeRecord<RawMaterial>(known, _id, (material) =>
      // A late reply may be older than what is shown.
      currentStock === undefined || updatedAt < material.updatedAt
        ? material
        : shareById(material, { ...material, currentStock, unit, updatedAt }),
    ),
  );

/** Reads the stock of one ingredient. It never rejects: after a failure the known stock stays. */
export const readStock = (id: string): Promise<void> =>
  rawMaterialAPI.getRawMaterial(id).then(showStock, () => undefined);

/** Shows a new ingredient before the list is read anew. */
export const showNewMaterial = (created: RawMaterial): void =>
  changeCachedData(['raw-materials'], (known) => {
    const materials = known as readonly RawMaterial[];
    return materials.some(({ _id }) => _id === created._id) ? materials : [...materials, created];
  });
