import { changeCachedData } from '@/server/cache/cachedRows';
import { getHttpStatus } from '@/server/http/errors';
import { entityId } from '@/utils/ids';
import { menuAPI } from './api';
import { extractMenuItemFromSaveResponse } from './changes';
import type { MenuCategory } from './types';

/* What staff do to categories. `writeKinds.ts` tells where it shows. */

export async function createCategory(name: string, key: string): Promise<void> {
  const reply = await menuAPI.createCategory({ name }, key);
  const created = extractMenuItemFromSaveResponse(reply.data);
  if (!created) return;
  const { _id = entityId(created) } = created;
  changeCachedData(['categories'], (data) => {
    const known = data as MenuCategory[];
    return known.some((category) => entityId(category) === _id) ? known : [...known, { _id, name }];
  });
}

/** `seen`: as the form found it. */
export async function renameCategory(seen: MenuCategory, name: string, key: string): Promise<void> {
  await menuAPI.renameCategory(entityId(seen), { name }, key, seen);
}

/** Another device may have deleted it a moment ago: that counts as done. */
export async function deleteCategory(id: string, key: string): Promise<void> {
  await menuAPI.deleteCategory(id, key).catch((error: unknown) => {
    if (getHttpStatus(error) !== 404) throw error;
  });
}
