import { itemId, sortMenuItemsByPriority } from './accessors';
import { placeOnTop, placesToPass } from './places';
import type { MenuItem } from './types';

/** "a5 b5 c" are three dishes, of which the last has no place. */
const read = (text: string): MenuItem[] =>
  text.split(' ').map((part) => ({
    _id: part[0],
    name: part[0],
    ...(part.length > 1 && { sortOrder: Number(part.slice(1)) }),
  }));

const order = (items: readonly MenuItem[]) => sortMenuItemsByPriority(items).map(itemId).join('');

test.each([
  // One after the other: one change, or two where there is no place between.
  ['a1 b5 c9', 'c', 'up', 'b', 'acb', 1],
  ['d1 c2 b3 a4', 'b', 'up', 'c', 'dbca', 1],
  ['a1 b2', 'a', 'down', 'b', 'ba', 1],
  // All new dishes have 100.
  ['a100 b100 c100 d100 e100', 'b', 'up', 'a', 'bacde', 1],
  ['a100 b100 c100 d100 e100', 'd', 'down', 'e', 'abced', 1],
  ['a100 b100 c100 d100 e100', 'c', 'up', 'b', 'acbde', 2],
  ['a100 b100 c100 d100 e100', 'd', 'up', 'c', 'abdce', 2],
  // None has a place: none may come behind those.
  ['a b c', 'a', 'down', 'c', 'bca', 2],
  ['a b c', 'c', 'up', 'b', 'acb', 2],
  // The next one that is shown isn't the next one of the category.
  ['a1 b2 c3 d4', 'd', 'up', 'a', 'dabc', 1],
  ['a1 b2 c3 d4', 'a', 'down', 'd', 'bcda', 1],
  // Another device did it already.
  ['a1 b2 c3', 'a', 'up', 'b', 'abc', 0],
  ['a1 b2 c3', 'a', 'down', 'x', 'abc', 0],
] as const)('in "%s" %s goes %s past %s: %s', (text, id, direction, passed, expected, changes) => {
  const category = read(text);
  const places = placesToPass(category, id, passed, direction);
  const moved = category.map((item) => ({ ...item, sortOrder: places.get(itemId(item)) ?? item.sortOrder }));
  expect(order(moved)).toBe(expected);
  expect(places.size).toBe(changes);
  expect([...places.values()].every((place) => place <= 999_999)).toBe(true);
});

test('the top is above all others, whatever their places', () => {
  expect(placeOnTop(read('a b c'), 'c')).toEqual(new Map([['c', 999_998]]));
  expect(placeOnTop(read('a0 b5'), 'a')).toEqual(new Map([['a', -1]]));
  expect(placeOnTop(read('a0 b5'), 'x').size).toBe(0);
});
