import { itemIsAvailable, itemPrice, sortMenuItemsByPriority } from './accessors';
import { categoryChips, countByCategory, menuCategoryMatches } from './categories';
import { comboMenuCardTitle, menuItemCardSubtitle, parseMenuItemComboDisplay } from './comboNames';
import { displayMenuItemName, translateCategoryForDisplay } from './displayNames';
import { getMenuItemAddons, getMenuItemVariants, inSize, shownPrice } from './options';
import { findMenuItems } from './search';
import { menuItemOrderable, menuItemStockStatus } from './stockStatus';
import type { MenuItem } from './types';
import { resolveMenuItemVegMarkForDisplay } from './vegMark';

const dish = (fields: object) => ({ _id: 'd1', ...fields }) as MenuItem;

test.each([
  [{ price: '12.50' }, 12.5],
  [{ price: { $numberDecimal: '80' } }, 80],
  [{ price: 'ask' }, 0],
  [{ price: Number.POSITIVE_INFINITY }, 0],
  [{}, 0],
])('the price of %j is %d', (fields, price) => {
  expect(itemPrice(dish(fields))).toBe(price);
});

test('only false, "false" and 0 pause a dish', () => {
  const read = [false, 'false', 0, true, '0', 1, undefined, null].map((isAvailable) =>
    itemIsAvailable(dish({ isAvailable })),
  );
  expect(read).toEqual([false, false, false, true, true, true, true, true]);
});

test('dishes stand by their place, then by name', () => {
  const names = sortMenuItemsByPriority([
    dish({ name: 'none' }),
    dish({ name: 'b', sortOrder: 5 }),
    dish({ name: 'A', sortOrder: null, priority: '5' }),
    dish({ name: 'no number', sortOrder: 'top', priority: 1 }),
    dish({ name: 'z', displayOrder: 1 }),
  ]).map(({ name }) => name);
  expect(names).toEqual(['z', 'A', 'b', 'no number', 'none']);
});

test.each([
  ['Paneer Tikka', 'veg'],
  ['Eggless Cake', 'veg'],
  ['Veggie Burger', 'veg'],
  ['Dosa, Masala', 'veg'],
  ['Chicken Tikka', 'nonveg'],
  ['Seekh Kebab', 'nonveg'],
  ['Tandoori Prawns', 'nonveg'],
  ['Non-Veg Thali', 'nonveg'],
  ['Egg Fried Rice', 'nonveg'],
  ['Eggplant Curry', 'unknown'],
  ['Water Bottle', 'unknown'],
])('%s is shown as %s', (name, mark) => {
  expect(resolveMenuItemVegMarkForDisplay(dish({ name }))).toBe(mark);
});

test('what the record says of meat wins over its words', () => {
  const marks = [
    { isVeg: false },
    { foodType: 'NON_VEG' },
    { isVeg: 'so so', type: 'veg' },
    { vegType: 'Green' },
  ];
  expect(
    marks.map((fields) => resolveMenuItemVegMarkForDisplay(dish({ name: 'Paneer', ...fields }))),
  ).toEqual(['nonveg', 'nonveg', 'veg', 'veg']);
});

test.each([
  [{ blockedReason: 'Low Rice' }, 'low', true],
  [{ blockedReason: 'Insufficient Paneer' }, 'blocked', false],
  [{ ingredientBlocked: true }, 'blocked', false],
  [{ isAvailable: false }, 'paused', false],
  [{ isAvailable: false, blockedReason: 'Closed' }, 'blocked', false],
  [{}, 'in_stock', true],
])('with stock keeping on, %j is %s', (fields, status, canOrder) => {
  expect(menuItemStockStatus(dish(fields), true)).toBe(status);
  expect(menuItemOrderable(dish(fields), true)).toBe(canOrder);
  expect(menuItemStockStatus(dish(fields), false)).toBeNull();
});

test('combos carry their parts in their name', () => {
  const thali = parseMenuItemComboDisplay('Mini Thali — Dal + Rice + Roti + Salad (Veg)');
  expect(comboMenuCardTitle(thali, '')).toBe('Mini Thali (Veg)');
  expect(menuItemCardSubtitle(thali.includes)).toBe('Dal • Rice • Roti • Salad (Veg)');
  expect(menuItemCardSubtitle(['a', 'b', 'c', 'd', 'e'])).toBe('a • b • c +2');
  expect(parseMenuItemComboDisplay('Idli - Sambar').hasComboBreakdown).toBe(false);
  expect(parseMenuItemComboDisplay('Egg-Rice / Roti').hasComboBreakdown).toBe(false);
});

test('sizes come in several shapes, and one without a price costs what the dish costs', () => {
  const tea = dish({
    name: 'Tea',
    nameHi: 'चाय',
    price: 20,
    variants: [null, { name: ' ' }],
    sizes: [
      'Half',
      { id: 7, label: 'Full', price: '30' },
      { title: 'Jug', price: null },
      { name: 'Cup', price: '' },
    ],
  });
  const sizes = getMenuItemVariants(tea);
  expect(sizes).toEqual([
    { id: 'opt-0', name: 'Half' },
    { id: '7', name: 'Full', price: 30 },
    { id: 'opt-2', name: 'Jug' },
    { id: 'opt-3', name: 'Cup' },
  ]);
  expect(inSize(tea, sizes[1]!)).toMatchObject({
    item: { _id: 'd1', name: 'Tea (Full)', nameHi: 'चाय (Full)', price: 30 },
    size: { variantId: '7', variantName: 'Full' },
  });
  expect(inSize(tea, sizes[2]!).item.price).toBe(20);
  // A raised price of the dish is charged for no size that has its own.
  const raised = dish({ price: 300, variants: [{ name: 'Half', price: 140 }] });
  expect([shownPrice(raised), shownPrice(tea), shownPrice(dish({ price: 300 }))]).toEqual([140, 20, 300]);
  expect(getMenuItemAddons(dish({ modifiers: {}, extras: ['Butter'] }))).toEqual([]);
});

test('categories that differ by a letter case, a blank or an "s" are one', () => {
  const names = ['Starters', 'Drink', 'drinks', 'Main  Course', 'Glass', 'Glas', 'starters'];
  expect(categoryChips([...names, { name: ' ' }, {}])).toEqual([
    'All',
    'Drink',
    'Glas',
    'Glass',
    'Main Course',
    'Starters',
  ]);
  expect(menuCategoryMatches({ name: 'DRINKS\u200b' }, 'drink')).toBe(true);
  expect(menuCategoryMatches('Bus', 'Bu')).toBe(false);
  expect(menuCategoryMatches({}, 'Drink')).toBe(false);
  const counts = countByCategory([
    dish({ category: 'Drinks' }),
    dish({ category: { name: 'drink ' } }),
    dish({}),
  ]);
  expect([...counts]).toEqual([['drink', 2]]);
});

test('Hindi is shown where there is some', () => {
  expect(translateCategoryForDisplay(' MAIN course ', 'hi')).toBe('मुख्य व्यंजन');
  expect(translateCategoryForDisplay(' House Specials ', 'hi')).toBe('House Specials');
  expect(translateCategoryForDisplay(' Rice ', 'en')).toBe(' Rice ');
  expect(displayMenuItemName(dish({ name: 'Tea', nameHi: ' ', hindiName: 'चाय' }), 'hi')).toBe('चाय');
  expect(displayMenuItemName(dish({ name: 'Tea', nameHi: 'चाय' }), 'en')).toBe('Tea');
  expect([displayMenuItemName(dish({}), 'hi'), displayMenuItemName(dish({ name: ' ' }), 'en')]).toEqual([
    'आइटम',
    'Item',
  ]);
});

test('a search finds every word wherever it stands in the record', () => {
  const menu = [
    dish({ name: 'Paneer Butter Masala', nameHi: 'पनीर', price: 260, category: 'Mains' }),
    dish({ name: 'Butter Naan', sku: 'BN', price: 45, category: { name: 'Breads' } }),
    dish({ name: 'Pakoda', nameHi: 'पकौ\u0921\u093cा' }),
  ];
  const find = (search: string, category?: string) =>
    findMenuItems(menu, category, search).map(({ name }) => name);
  expect(find('butter')).toHaveLength(2);
  expect(find('masala paneer')).toEqual(['Paneer Butter Masala']);
  expect(find(' BN ')).toEqual(['Butter Naan']);
  expect(find('bread')).toEqual(['Butter Naan']);
  expect(find('पनीर')).toEqual(['Paneer Butter Masala']);
  expect(find('60')).toEqual(['Paneer Butter Masala']);
  expect(find('पकौडा')).toEqual(['Pakoda']);
  expect(find('पकौ\u095cा')).toEqual(['Pakoda']);
  expect(find('butter', 'main')).toEqual(['Paneer Butter Masala']);
  expect(find('butter', 'Soups')).toEqual([]);
});

test('dishes that are called what was typed come before those that only mention it', () => {
  const menu = [
    dish({ name: 'Thali', description: 'With dal and rice' }),
    dish({ name: 'Fried Rice', category: 'Dal & Rice' }),
    dish({ name: 'Dal Tadka' }),
    dish({ name: 'Water', sku: 'DAL' }),
  ];
  const found = findMenuItems(menu, null, 'dal').map(({ name }) => name);
  expect(found).toEqual(['Dal Tadka', 'Water', 'Thali', 'Fried Rice']);
});
