import { changeCachedData } from '@/server/cache/cachedRows';
import { applyLibraryToIngredient } from '../librarySuggestion';
import { inventoryMastersAPI } from './api';
import { FOUND_IN_LIBRARY, UNLINKED } from './queries';
import type { MasterLibraryItem, UnlinkedIngredients } from './readLibrary';

/** Makes new ingredients, without any stock. */
export async function importFromLibrary(libraryKeys: readonly string[], key?: string) {
  const reply = await inventoryMastersAPI.importSelectedLibraryIngredients(libraryKeys, key);
  changeCachedData(FOUND_IN_LIBRARY, (found) =>
    (found as MasterLibraryItem[]).map((item) =>
      libraryKeys.includes(item.libraryKey) ? { ...item, isAdded: true } : item,
    ),
  );
  return reply;
}

export async function linkIngredient(
  body: { rawMaterialId: string; libraryKey: string },
  key?: string,
): Promise<void> {
  await applyLibraryToIngredient(body, key);
  changeCachedData(UNLINKED, (known) => {
    const { items, total } = known as UnlinkedIngredients;
    return { items: items.filter(({ id }) => id !== body.rawMaterialId), total: total - 1 };
  });
}
