import { changeCachedData } from '@/server/cache/cachedRows';
import { refetchLists } from '@/server/cache/refetchLists';
import { showWhileSaving } from '@/server/cache/showWhileSaving';
import { getHttpStatus, isOfflineQueuedError } from '@/server/http/errors';
import { entityId } from '@/utils/ids';
import { menuAPI } from './api';
import { extractMenuItemFromSaveResponse } from './changes';
import type { MenuCategory } from './types';

/* What becomes of the shown categories when somebody changes one. Dishes carry the name of theirs, so they are read anew too. */

const refresh = (restaurantId: string) => refetchLists(['categories', restaurantId], ['menu', restaurantId]);

const changeList = (restaurantId: string, change: (categories: MenuCategory[]) => MenuCategory[]) =>
  changeCachedData(['categories', restaurantId], (data) => (Array.isArray(data) ? change(data) : data));

export async function createCategory(restaurantId: string, name: string, key: string): Promise<void> {
  const reply = await menuAPI.createCategory({ name }, key).catch((error: unknown) => {
    // Another device has just made it: then it is to be seen.
    if (getHttpStatus(error) === 409) refresh(restaurantId);
    throw error;
  });
  const created = extractMenuItemFromSaveResponse(reply.data);
  if (created) {
    const { _id = entityId(created) } = created;
    changeList(restaurantId, (known) =>
      known.some((category) => entityId(category) === _id) ? known : [...known, { _id, name }],
    );
  }
  refresh(restaurantId);
}

export async function renameCategory(
  restaurantId: string,
  id: string,
  name: string,
  key: string,
): Promise<void> {
  const show = (categories: MenuCategory[]) =>
    categories.map((category) =>
      entityId(category) === id && category.name !== name ? { ...category, name } : category,
    );
  await showWhileSaving(['categories', restaurantId], show, () => menuAPI.renameCategory(id, { name }, key));
  refresh(restaurantId);
}

/** Another device may have deleted it a moment ago: then it is gone as well. */
export async function deleteCategory(restaurantId: string, id: string, key: string): Promise<void> {
  const remove = () =>
    changeList(restaurantId, (known) => known.filter((category) => entityId(category) !== id));
  try {
    await menuAPI.deleteCategory(id, key);
  } catch (error) {
    if (isOfflineQueuedError(error)) remove();
    if (getHttpStatus(error) !== 404) throw error;
  }
  remove();
  refresh(restaurantId);
}
