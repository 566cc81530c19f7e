/*
 * Checks the order in which dishes are shown, the choice of quick picks and the column layout of
 * the menu grid. Dishes are built with only the fields a case needs, and results are compared as a
 * string of ids, so one line shows both which dishes came out and in what order.
 */
import type { MenuItem } from '@/domain/menu/types';
import { billingGridLayout } from './grid/gridLayout';
import { arrangeMenu, pickQuickPicks } from './menuOrder';

/**
 * The cast lets a case leave out required fields, or give a wrong one such as the price 'ask'.
 */
const dish = (_id: string, fields: object = {}) => ({ _id, ...fields }) as MenuItem;
const ids = (items: readonly MenuItem[]) => items.map(({ _id }) => _id).join(' ');

test('paused dishes stand last in every order, equal ones as they came', () => {
  const menu = [
    dish('a', { price: 50 }),
    dish('paused', { price: 10, isAvailable: false, orderCount: 99 }),
    dish('b', { price: 'ask', popular: true }),
    dish('c', { price: 20, orderCount: 1 }),
    dish('d', { price: 20 }),
  ];
  // The price 'ask' counts as less than 20, so b leads going up and trails going down. c and d
  // both cost 20 and keep their menu order both ways.
  expect(ids(arrangeMenu(menu, 'default'))).toBe('a b c d paused');
  expect(ids(arrangeMenu(menu, 'price-asc'))).toBe('b c d a paused');
  expect(ids(arrangeMenu(menu, 'price-desc'))).toBe('a c d b paused');
  // b scores 1 for `popular: true` and ties with c. The paused dish has the highest count, 99, and
  // is still last.
  expect(ids(arrangeMenu(menu, 'popular'))).toBe('b c a d paused');
});

test('quick picks are the eight that sell best, of those that can be sold', () => {
  const menu = [
    dish('never'),
    dish('best', { isBestseller: true }),
    dish('paused', { orderCount: 50, isAvailable: false }),
    dish('short', { orderCount: 40, ingredientBlocked: true }),
    ...Array.from({ length: 9 }, (_, n) => dish(`p${n}`, { orderCount: 1 + n })),
  ];
  // Nine dishes p0 to p8 have counts 1 to 9, so p0 drops out as the ninth. With stock control off,
  // 'short' leads with 40 and p1 drops out too.
  expect(ids(pickQuickPicks(menu, true))).toBe('p8 p7 p6 p5 p4 p3 p2 p1');
  expect(ids(pickQuickPicks(menu, false))).toBe('short p8 p7 p6 p5 p4 p3 p2');
  expect(ids(pickQuickPicks(menu.slice(0, 3), true))).toBe('best');
});

test.each([
  [300, 640, 2],
  [360, 640, 2],
  [500, 800, 2],
  [600, 960, 3],
  [919, 800, 3],
  [980, 800, 4],
  [1280, 800, 5],
  [640, 360, 2],
  [800, 360, 3],
])('a menu %d wide in a window %d high has %d columns that fill it', (width, height, columns) => {
  const { cardWidth, ...layout } = billingGridLayout(width, height);
  expect(layout.columns).toBe(columns);
  // Gaps of 8 between the cards and 24 for both edges together. Rounding may lose less than one
  // unit per column: at 1280 with five columns the sum must be above 1275.
  const used = columns * cardWidth + (columns - 1) * 8 + 24;
  expect(used).toBeLessThanOrEqual(width);
  expect(used).toBeGreaterThan(width - columns);
});
