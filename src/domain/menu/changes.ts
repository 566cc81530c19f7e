import { refetchLists } from '@/server/cache/refetchLists';
import { showWhileSaving } from '@/server/cache/showWhileSaving';
import { getHttpStatus } from '@/server/http/errors';
import { getIsOnlineCached } from '@/server/offline/network';
import { type WriteOutcome, writeOutcome } from '@/server/offline/writeOutcome';
import { isRecord } from '@/utils/serverValues';
import { itemId } from './accessors';
import { menuAPI } from './api';
import { refreshMenuQueries, removeCachedDish, upsertMenuItemInQueryCache, withPatches } from './cachedMenu';
import { isValidMenuItem } from './deviceCopy';
import {
  createMenuItemWithOptionalImage,
  type MenuItemSaveInput,
  shownMembers,
  updateMenuItemWithOptionalImage,
} from './saveItem';
import type { PickedImageAsset } from './squarePhoto';
import type { MenuItem } from './types';

/* What becomes of the shown menu when somebody changes a dish. */

/** Shows the new members in every list while they are saved, and takes them back when they are refused. */
function showMembersWhileSaving<Reply>(
  restaurantId: string,
  id: string,
  members: Partial<MenuItem>,
  save: () => Promise<Reply>,
): Promise<Reply> {
  const patches = new Map([[id, members]]);
  return showWhileSaving(['menu', restaurantId], (data) => withPatches(data, patches), save);
}

/** Puts a dish on sale or takes it off. Nothing else is sent: the dish as this device knows it may have an old price. */
export function setMenuItemAvailable(
  restaurantId: string,
  item: MenuItem,
  isAvailable: boolean,
): Promise<WriteOutcome<unknown>> {
  const id = itemId(item);
  const send = () => menuAPI.updateMenuItem(id, { isAvailable });
  return writeOutcome(showMembersWhileSaving(restaurantId, id, { isAvailable }, send));
}

/** One that another device has deleted is gone too. */
export async function deleteMenuItem(restaurantId: string, id: string): Promise<WriteOutcome<unknown>> {
  const result = await writeOutcome(menuAPI.deleteMenuItem(id));
  if (result.outcome === 'failed' && getHttpStatus(result.error) !== 404) return result;
  removeCachedDish(restaurantId, id);
  void refreshMenuQueries(restaurantId);
  return result.outcome === 'failed' ? { outcome: 'saved', value: null } : result;
}

/** Saves the changed members of a dish. They are shown at once, and stay where they wait for the network. */
export async function saveMenuItemChanges(
  restaurantId: string,
  id: string,
  changes: Partial<MenuItemSaveInput>,
  photo: PickedImageAsset | null,
  key: string,
): Promise<void> {
  const send = () => updateMenuItemWithOptionalImage(id, changes, photo, key);
  const reply = await showMembersWhileSaving(restaurantId, id, shownMembers({ ...changes }), send);
  applySavedMenuItemAfterMutation(restaurantId, extractMenuItemFromSaveResponse(reply));
}

/**
 * For a form that makes a new dish. Each save of the form, also a later one with other content, makes the same dish: the
 * reply to an earlier one may have been lost.
 */
export function newMenuItemSaver(restaurantId: string) {
  /** The first save that can have reached the server. */
  let first: { key: string; content: string } | undefined;
  return async (input: MenuItemSaveInput, photo: PickedImageAsset | null, key: string): Promise<void> => {
    const save = { key, content: JSON.stringify([input, photo?.uri]) };
    if (getIsOnlineCached()) first ??= save;
    const isOther = first !== undefined && first.content !== save.content;
    // Kept for later, it would be taken for a repetition of the first one, and what was changed since would be lost.
    const options = { __skipOfflineQueue: isOther };
    let reply = await createMenuItemWithOptionalImage(input, photo, (first ?? save).key, options);
    const id = itemId(extractMenuItemFromSaveResponse(reply));
    // What came back may be the dish of the earlier save.
    if (id && isOther) {
      reply = await updateMenuItemWithOptionalImage(id, { ...input, clearImage: !photo }, photo, key);
    }
    applySavedMenuItemAfterMutation(restaurantId, extractMenuItemFromSaveResponse(reply));
  };
}

/** The saved dish out of the reply to its creation or update; null when it holds none. */
export function extractMenuItemFromSaveResponse(reply: unknown): MenuItem | null {
  if (!isRecord(reply)) return null;
  const outer = reply.data ?? reply.item ?? reply;
  const found = isRecord(outer) && isRecord(outer.data) ? outer.data : outer;
  return isValidMenuItem(found) ? found : null;
}

/**
 * After a dish was created or changed: `saved` is the server's record of it, if the reply had one. It is shown before the
 * menu is read anew, which takes its time and may fail. A new category can have come with it.
 */
export function applySavedMenuItemAfterMutation(restaurantId: string, saved: MenuItem | null): void {
  if (saved) upsertMenuItemInQueryCache(restaurantId, saved);
  refetchLists(['menu', restaurantId], ['categories', restaurantId]);
}
