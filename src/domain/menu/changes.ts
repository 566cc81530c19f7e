import { goneIsDone } from '@/server/http/errors';
import { getIsOnlineCached } from '@/server/offline/network';
import { type WriteOutcome, writeOutcome } from '@/server/offline/writeOutcome';
import { isRecord } from '@/utils/serverValues';
import { itemId } from './accessors';
import { menuAPI } from './api';
import { upsertMenuItemInQueryCache } from './cachedMenu';
import { isValidMenuItem } from './deviceCopy';
import {
  createMenuItemWithOptionalImage,
  type MenuItemSaveInput,
  updateMenuItemWithOptionalImage,
} from './saveItem';
import type { PickedImageAsset } from './squarePhoto';
import type { MenuItem } from './types';

/* What staff do to dishes. `writeKinds.ts` tells where it shows. */

/** Puts a dish on sale or takes it off. Nothing else is sent: the dish as this device knows it may have an old price. */
export const setMenuItemAvailable = (item: MenuItem, isAvailable: boolean): Promise<WriteOutcome<unknown>> =>
  writeOutcome(menuAPI.updateMenuItem(itemId(item), { isAvailable }));

export const deleteMenuItem = (id: string): Promise<WriteOutcome<unknown>> =>
  writeOutcome(goneIsDone(menuAPI.deleteMenuItem(id)));

/** Saves the changed members of a dish. `seen`: as the form found it. */
export async function saveMenuItemChanges(
  restaurantId: string,
  seen: MenuItem,
  changes: Partial<MenuItemSaveInput>,
  photo: PickedImageAsset | null,
  key: string,
): Promise<void> {
  const reply = await updateMenuItemWithOptionalImage(itemId(seen), changes, photo, key, seen);
  applySavedMenuItemAfterMutation(restaurantId, extractMenuItemFromSaveResponse(reply));
}

/**
 * For a form that makes a new dish. All saves of one form make the same dish, even if something was changed in between: an
 * earlier save may have reached the server, and only its reply got lost.
 */
export function newMenuItemSaver(restaurantId: string) {
  /** The first save that can have reached the server. */
  let first: { key: string; content: string } | undefined;
  return async (input: MenuItemSaveInput, photo: PickedImageAsset | null, key: string): Promise<void> => {
    const save = { key, content: JSON.stringify([input, photo?.uri]) };
    if (getIsOnlineCached()) first ??= save;
    const isOther = first !== undefined && first.content !== save.content;
    // A changed dish isn't kept for later: the server would take it for a repetition of the first save, and the changes
    // would be lost.
    const options = { __skipOfflineQueue: isOther };
    let reply = await createMenuItemWithOptionalImage(input, photo, (first ?? save).key, options);
    const id = itemId(extractMenuItemFromSaveResponse(reply));
    // The server may have answered with the dish of the first save, which lacks the changes.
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

/** Shows the server's record of a dish, if its reply had one, before the menu is read anew: that may take long, or fail. */
function applySavedMenuItemAfterMutation(restaurantId: string, saved: MenuItem | null): void {
  if (saved) upsertMenuItemInQueryCache(restaurantId, saved);
}
