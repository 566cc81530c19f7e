/*
 * Checks the filters and the row building on four small dishes, among them one without a category
 * and two whose categories differ only in letter case.
 */
import type { MenuItem } from '@/domain/menu/types';
import { categoryLabels, filterDishes, type MenuFilters, menuRows, NO_FILTERS } from './menuRows';

const menu: MenuItem[] = [
  { _id: '1', name: 'Masala Chai', nameHi: 'मसाला चाय', category: 'Drinks', isVeg: true },
  { _id: '2', name: 'Water', category: 'DRINKS' },
  { _id: '3', name: 'Fish Fry', category: 'Starters', isVeg: false },
  { _id: '4', name: 'Surprise' },
];

/**
 * Joins the ids that are found, so '12' means dishes 1 and 2 in this order and '' means none.
 */
const find = (filters: Partial<MenuFilters>, language: 'en' | 'hi' = 'en') =>
  filterDishes(menu, { ...NO_FILTERS, ...filters }, language)
    .map(({ _id }) => _id)
    .join('');

// A search looks at names only, so 'drinks' finds none. Water and Surprise lack `isVeg` and so
// match neither diet.
test.each([
  [{}, '1234'],
  [{ search: ' CHAI ' }, '1'],
  [{ search: 'drinks' }, ''],
  [{ search: 'चाय' }, ''],
  [{ diet: 'veg' }, '1'],
  [{ diet: 'nonveg' }, '3'],
  [{ category: 'Drinks' }, '12'],
  [{ category: 'Uncategorized' }, '4'],
  [{ category: 'Drinks', diet: 'nonveg' }, ''],
] as const)('%j finds "%s"', (filters, ids) => expect(find(filters)).toBe(ids));

test('who reads the Hindi names finds them too', () => expect(find({ search: 'चाय' }, 'hi')).toBe('1'));

test('categories that differ in letter case are two choices and one section', () => {
  expect(categoryLabels(menu)).toEqual(['Drinks', 'DRINKS', 'Starters', 'Uncategorized']);
  const rows = menuRows(menu, new Set());
  expect(rows.map((row) => ('section' in row ? row.section : `${row.rank} ${row.item.name}`))).toEqual([
    'DRINKS',
    '1 Masala Chai',
    '2 Water',
    'STARTERS',
    '1 Fish Fry',
    'UNCATEGORIZED',
    '1 Surprise',
  ]);

  // Only the dish that has changed gets a new object, so only its card is drawn again.
  const later = menuRows(menu, new Set(['move 1']));
  // The headings are new objects at each call, hence their false. Water stays the same although
  // Chai above it is moving, as its `above` is still the same dish.
  expect(later.map((row, place) => row === rows[place])).toEqual([
    false,
    false,
    true,
    false,
    true,
    false,
    true,
  ]);
});
