import { changeCachedData } from '@/server/cache/cachedRows';
import { refetchLists } from '@/server/cache/refetchLists';
import { showWhileSaving } from '@/server/cache/showWhileSaving';
import { applyLibraryToIngredient } from '../librarySuggestion';
import { refreshStock } from '../refreshStock';
import { inventoryMastersAPI, type LibraryInstall } from './api';
import { FOUND_IN_LIBRARY, MASTERS, mastersKey, UNLINKED } from './queries';
import type { MasterLibraryItem, UnlinkedIngredients } from './readLibrary';
import { type InventoryMasterRecord, readMaster } from './readRecords';

/* Writes of masters and from the library, for `useWrite`. */

export const refetchMasters = (): void => refetchLists(MASTERS);

const refetchKind = (type: string) => refetchLists(mastersKey(type), [...MASTERS, 'dashboard']);

/** Refused, the record may be there already: a colleague has made it. */
export const createMaster = (type: string, body: object, key?: string) =>
  inventoryMastersAPI.create(type, body, key).finally(() => refetchKind(type));

/** Send the changed members alone: a colleague may have set the others meanwhile. An empty text clears one. */
export async function updateMaster(type: string, id: string, body: object, key?: string): Promise<void> {
  const read = readMaster(type, body);
  const changed = Object.fromEntries(Object.keys(body).map((name) => [name, read[name]]));
  const show = (records: InventoryMasterRecord[]) =>
    records.map((record) => (record._id === id ? { ...record, ...changed } : record));
  await showWhileSaving(mastersKey(type), show, () => inventoryMastersAPI.update(type, id, body, key));
  refetchKind(type);
}

export async function deactivateMaster(type: string, id: string, key?: string): Promise<void> {
  const show = (records: InventoryMasterRecord[]) => records.filter(({ _id }) => _id !== id);
  await showWhileSaving(mastersKey(type), show, () => inventoryMastersAPI.deactivate(type, id, key));
  refetchKind(type);
}

/** Adds the records that most restaurants begin with. */
export async function loadDefaultMasters(key?: string): Promise<void> {
  await inventoryMastersAPI.seed(key);
  refetchMasters();
}

export const installLibrary = (body: LibraryInstall, key?: string) =>
  inventoryMastersAPI.installLibrary(body, key).finally(refreshStock);

/** Makes new ingredients, without any stock. */
export async function importFromLibrary(libraryKeys: readonly string[], key?: string) {
  const reply = await inventoryMastersAPI.importSelectedLibraryIngredients(libraryKeys, key);
  changeCachedData(FOUND_IN_LIBRARY, (found) =>
    (found as MasterLibraryItem[]).map((item) =>
      libraryKeys.includes(item.libraryKey) ? { ...item, isAdded: true } : item,
    ),
  );
  refreshStock();
  return reply;
}

export async function linkIngredient(
  body: { rawMaterialId: string; libraryKey: string },
  key?: string,
): Promise<void> {
  try {
    await applyLibraryToIngredient(body, key);
    changeCachedData(UNLINKED, (known) => {
      const { items, total } = known as UnlinkedIngredients;
      return { items: items.filter(({ id }) => id !== body.rawMaterialId), total: total - 1 };
    });
  } finally {
    // Refused, it may have been deleted meanwhile.
    refetchLists(UNLINKED);
  }
}

/** Each gets the data of its own match. One that was deleted meanwhile has the server refuse them all. */
export const linkIngredients = (rawMaterialIds: readonly string[], key?: string) =>
  inventoryMastersAPI.applyLibraryBatch(rawMaterialIds, key).finally(refreshStock);
