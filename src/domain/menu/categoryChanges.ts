/*
 * Sends a category's creation, renaming or deletion to the server, each under a key that the
 * caller supplies. Only a creation changes the cached list here, and only when the reply holds a
 * record with an id.
 */
import { changeCachedData } from '@/server/cache/cachedRows';
import { goneIsDone } from '@/server/http/errors';
import { entityId } from '@/utils/ids';
import { menuAPI } from './api';
import { extractMenuItemFromSaveResponse } from './changes';
import type { MenuCategory } from './types';

/* What staff do to categories. `writeKinds.ts` tells where it shows. */

export async function createCategory(name: string, key: string): Promise<void> {
  const reply = await menuAPI.createCategory({ name }, key);
  // The extractor for dishes fits here too, as it asks for nothing but a record with an id that
  // isn't blank.
  const created = extractMenuItemFromSaveResponse(reply.data);
  if (!created) return;
  const _id = entityId(created);
  changeCachedData(['categories'], (data) => {
    const known = data as MenuCategory[];
    // An id that is listed already leaves the array as it was.
    return known.some((category) => entityId(category) === _id) ? known : [...known, { _id, name }];
  });
}

/** `seen`: as the form found it. */
export async function renameCategory(seen: MenuCategory, name: string, key: string): Promise<void> {
  await menuAPI.renameCategory(entityId(seen), { name }, key, seen);
}

export const deleteCategory = (id: string, key: string): Promise<void> =>
  goneIsDone(menuAPI.deleteCategory(id, key));
