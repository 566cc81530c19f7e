/*
 * Checks how `inColumns` shares out cards, feeding each result back through `placesIn` as the
 * places for the next call.
 */
import type { KitchenOrderCard } from '@/domain/kitchen/types';
import { inColumns, placesIn } from './columns';

const card = (_id: string, lines = 1): KitchenOrderCard => ({ _id, items: Array(lines).fill({}) });
const ids = (columns: KitchenOrderCard[][]) => columns.map((column) => column.map(({ _id }) => _id).join(''));

test('cards keep their column when others go, and a new one goes where there is room', () => {
  const [a, b, c, d, e] = [card('a'), card('b', 6), card('c'), card('d'), card('e')];
  let columns = inColumns([a, b, c, d, e], 2, new Map());
  // Heights are 5 plus the dishes: a is 6, b 11, c makes the first column 12, d the second 17, so
  // e goes to the first.
  expect(ids(columns)).toEqual(['ace', 'bd']);
  columns = inColumns([b, c, d, e], 2, placesIn(columns));
  expect(ids(columns)).toEqual(['ce', 'bd']);
  // New orders stand on top, and so does an old one when it is called again.
  columns = inColumns([e, card('f'), b, c, d], 2, placesIn(columns));
  expect(ids(columns)).toEqual(['efc', 'bd']);
  // With one column, b and d came from place 1, which is gone, so they are placed like new cards.
  expect(ids(inColumns([e, b, c, d], 1, placesIn(columns)))).toEqual(['ebcd']);
});
