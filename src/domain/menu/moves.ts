import { withMeant } from '@/server/cache/overlay';
import { isNetworkError, isOfflineQueuedError } from '@/server/http/errors';
import { type WriteOutcome, writeOutcome } from '@/server/offline/writeOutcome';
import { workQueues } from '@/utils/workQueues';
import { itemCategoryName, itemId, itemSection, itemSortOrder } from './accessors';
import { menuAPI } from './api';
import { cachedDishes, refreshMenuQueries, showPlaces } from './cachedMenu';
import { fetchMenuCategory } from './catalogue';
import { type Places, placeOnTop, placesToPass } from './places';
import type { MenuItem } from './types';

/** Moves a dish past another one that stands above or below it. */
export const moveMenuItem = (
  restaurantId: string,
  item: MenuItem,
  passed: MenuItem,
  direction: 'up' | 'down',
): Promise<WriteOutcome<unknown>> =>
  arrange(restaurantId, item, (category) => placesToPass(category, itemId(item), itemId(passed), direction));

export const pinMenuItem = (restaurantId: string, item: MenuItem): Promise<WriteOutcome<unknown>> =>
  arrange(restaurantId, item, (category) => placeOnTop(category, itemId(item)));

const inTurn = workQueues();

/**
 * Shows the move at once, as planned with the category that this device knows. It is then planned anew with the category
 * that the server has, and saved: another device may have moved dishes since, and they stay where it put them.
 */
async function arrange(
  restaurantId: string,
  item: MenuItem,
  plan: (category: readonly MenuItem[]) => Places,
): Promise<WriteOutcome<unknown>> {
  const section = itemSection(item);
  const categoryIn = (items: readonly MenuItem[]) => items.filter((other) => itemSection(other) === section);
  const known = categoryIn(cachedDishes(restaurantId));
  const planned = plan(known);
  const takeBack = showPlaces(restaurantId, planned);
  const save = async () => {
    const newest = await fetchMenuCategory(restaurantId, itemCategoryName(item)).then(
      // With the moves of this device that the server may not have yet.
      (items) => categoryIn(withMeant(['menu', restaurantId], items)),
      (error) => {
        if (isNetworkError(error)) return null;
        throw error;
      },
    );
    const places = newest ? plan(newest) : planned;
    await allSaved([...places].map(([id, sortOrder]) => menuAPI.updateMenuItem(id, { sortOrder })));
    if (newest && !hasSamePlaces(newest, known)) void refreshMenuQueries(restaurantId);
  };
  // One after another: a second move is planned with the places that the first one has given.
  const result = await writeOutcome(inTurn(restaurantId, save));
  if (result.outcome !== 'saved') takeBack();
  return result;
}

function hasSamePlaces(newest: readonly MenuItem[], known: readonly MenuItem[]): boolean {
  const places = new Map(known.map((item) => [itemId(item), itemSortOrder(item)]));
  return (
    newest.length === known.length && newest.every((item) => places.get(itemId(item)) === itemSortOrder(item))
  );
}

/** Fails with what the server refused, else with what waits for the network. */
async function allSaved(writes: readonly Promise<unknown>[]): Promise<void> {
  const results = await Promise.allSettled(writes);
  const errors = results.flatMap((result) => (result.status === 'rejected' ? [result.reason] : []));
  if (errors.length > 0) throw errors.find((error) => !isOfflineQueuedError(error)) ?? errors[0];
}
