import {
  compareMenuItemsByPriority,
  itemId,
  itemSortOrder,
  sortMenuItemsByPriority,
  UNSET_SORT_ORDER,
} from './accessors';
import type { MenuItem } from './types';

/** The places that change, by the ids of their dishes. */
export type Places = ReadonlyMap<string, number>;

const comesBefore = (one: MenuItem, other: MenuItem) => compareMenuItemsByPriority(one, other) < 0;

const at = (item: MenuItem, sortOrder: number): MenuItem => ({ ...item, sortOrder });

/**
 * Brings a dish past another one of its category, also past dishes in between. Dishes of one place stand by their names, so
 * that others may have to make room: those above or those below, whichever are fewer.
 */
export function placesToPass(
  category: readonly MenuItem[],
  id: string,
  passed: string,
  direction: 'up' | 'down',
): Places {
  const sorted = sortMenuItemsByPriority(category);
  const ids = sorted.map(itemId);
  const [from, to] = [ids.indexOf(id), ids.indexOf(passed)];
  // Another device has moved or deleted one of them.
  if (from < 0 || to < 0 || from > to !== (direction === 'up')) return new Map();

  const [moved] = sorted.splice(from, 1);
  // Right before the passed dish; or right behind it when the dish goes down, for the others have moved up by one.
  sorted.splice(to, 0, moved!);
  const ways = [withRoomAbove(sorted, to), withRoomBelow(sorted, to)].map((arranged) =>
    changesOf(sorted, arranged),
  );
  const [fewest = new Map()] = ways
    .filter((places) => [...places.values()].every((place) => place <= UNSET_SORT_ORDER))
    .sort((one, other) => one.size - other.size);
  return fewest;
}

const changesOf = (before: readonly MenuItem[], after: readonly MenuItem[]): Places =>
  new Map(
    after
      .filter((item, index) => itemSortOrder(item) !== itemSortOrder(before[index]!))
      .map((item) => [itemId(item), itemSortOrder(item)]),
  );

/** The dishes above the moved one get lower numbers, until the order is right. */
function withRoomAbove(sorted: readonly MenuItem[], place: number): MenuItem[] {
  const items = [...sorted];
  const last = items.length - 1;
  // A dish that goes to the end takes the highest number.
  if (place === last) items[last] = at(items[last]!, itemSortOrder(items[last - 1]!));
  for (let index = Math.min(place, last - 1); index >= 0; index -= 1) {
    const [item, next] = [items[index]!, items[index + 1]!];
    if (index !== place && comesBefore(item, next)) break;
    const same = at(item, itemSortOrder(next));
    items[index] = comesBefore(same, next) ? same : at(item, itemSortOrder(next) - 1);
  }
  return items;
}

/** The dishes below the moved one get higher numbers. */
function withRoomBelow(sorted: readonly MenuItem[], place: number): MenuItem[] {
  const items = [...sorted];
  if (place === 0) items[0] = at(items[0]!, itemSortOrder(items[1]!));
  for (let index = Math.max(place, 1); index < items.length; index += 1) {
    const [item, previous] = [items[index]!, items[index - 1]!];
    if (index !== place && comesBefore(previous, item)) break;
    const same = at(item, itemSortOrder(previous));
    items[index] = comesBefore(previous, same) ? same : at(item, itemSortOrder(previous) + 1);
  }
  return items;
}

export const placeOnTop = (category: readonly MenuItem[], id: string): Places =>
  category.some((item) => itemId(item) === id)
    ? new Map([[id, Math.min(...category.map(itemSortOrder)) - 1]])
    : new Map();
