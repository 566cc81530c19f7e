import { changeCachedData, patchRows } from '@/server/cache/cachedRows';
import { getQueryClient } from '@/server/cache/queryClientSingleton';
import { type WriteOutcome, writeOutcome } from '@/server/offline/writeOutcome';
import { isRecord } from '@/utils/serverValues';
import { buildMenuItemUpdatePayload, itemId } from './accessors';
import { menuAPI } from './api';
import type { MenuCatalogPage } from './catalogue';
import { isValidMenuItem } from './deviceCopy';
import type { MenuItem } from './types';

/* What becomes of the shown menu when somebody changes a dish. */

type MenuData = { pages: MenuCatalogPage[] };

const isMenuData = (data: unknown): data is MenuData => isRecord(data) && Array.isArray(data.pages);

function changePages(restaurantId: string, change: (pages: MenuCatalogPage[]) => MenuCatalogPage[]): void {
  changeCachedData(['menu', restaurantId], (data) => {
    if (!isMenuData(data)) return data;
    const pages = change(data.pages);
    return pages.every((page, place) => page === data.pages[place]) ? data : { ...data, pages };
  });
}

/** Changes a dish in every cached list and returns the way back. */
function patchMenuItem(restaurantId: string, id: string, fields: Partial<MenuItem>): () => void {
  return patchRows<MenuItem>(
    (changeRows) =>
      changePages(restaurantId, (pages) =>
        pages.map((page) => {
          const items = changeRows(page.items);
          return items === page.items ? page : { ...page, items };
        }),
      ),
    (item) => (itemId(item) === id ? { ...item, ...fields } : item),
  );
}

/** Puts a dish on sale or takes it off. Kept for later, the change counts here at once. */
export async function setMenuItemAvailable(
  restaurantId: string,
  item: MenuItem,
  isAvailable: boolean,
): Promise<WriteOutcome<unknown>> {
  const id = itemId(item);
  const result = await writeOutcome(
    menuAPI.updateMenuItem(id, buildMenuItemUpdatePayload(item, { isAvailable })),
  );
  if (result.outcome !== 'failed') patchMenuItem(restaurantId, id, { isAvailable });
  if (result.outcome === 'saved') void refreshMenuQueries(restaurantId);
  return result;
}

/** The saved dish out of the reply to its creation or update; null when it holds none. */
export function extractMenuItemFromSaveResponse(reply: unknown): MenuItem | null {
  if (!isRecord(reply)) return null;
  const outer = reply.data ?? reply.item ?? reply;
  const found = isRecord(outer) && isRecord(outer.data) ? outer.data : outer;
  return isValidMenuItem(found) ? found : null;
}

/** Reads the shown menu anew, and every other list when it is next shown. */
export async function refreshMenuQueries(restaurantId: string): Promise<void> {
  await getQueryClient()?.invalidateQueries({ queryKey: ['menu', restaurantId] });
}

/** A dish that no list knows yet comes first. */
export function upsertMenuItemInQueryCache(restaurantId: string, item: MenuItem): void {
  const id = itemId(item);
  if (!id) return;
  changePages(restaurantId, (pages) => {
    const isKnown = pages.some(({ items }) => items.some((known) => itemId(known) === id));
    return pages.map((page, place) => {
      if (!isKnown) return place === 0 ? { ...page, items: [item, ...page.items] } : page;
      const items = page.items.map((known) => (itemId(known) === id ? { ...known, ...item } : known));
      return { ...page, items };
    });
  });
}

/** After a dish was created or changed: `saved` is the server's record of it, if the reply had one. */
export async function applySavedMenuItemAfterMutation(
  restaurantId: string,
  saved: MenuItem | null,
): Promise<void> {
  await refreshMenuQueries(restaurantId);
  if (saved) upsertMenuItemInQueryCache(restaurantId, saved);
}
