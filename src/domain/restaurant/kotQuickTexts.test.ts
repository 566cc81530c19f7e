import {
  appendKotQuickText,
  DEFAULT_KOT_QUICK_TEXTS,
  kotQuickTextsFromUser,
  normalizeKotQuickTexts,
} from './kotQuickTexts';

test('a list is cleaned, and holds no more than there is room for', () => {
  expect(normalizeKotQuickTexts(['  Less   spicy ', 'less spicy', '', null, 'No onion'])).toEqual([
    'Less spicy',
    'No onion',
  ]);
  const many = Array.from({ length: 20 }, (_, place) => `${place} ${'x'.repeat(100)}`);
  const kept = normalizeKotQuickTexts(many);
  expect([kept.length, kept[11]?.length]).toEqual([12, 80]);
  expect(normalizeKotQuickTexts('No onion')).toEqual([]);
});

test('a restaurant without a usable list of its own offers the defaults', () => {
  const userOf = (kotQuickTexts: unknown) =>
    ({ _id: 'u1', restaurant: { settings: { kotQuickTexts } } }) as never;
  expect(kotQuickTextsFromUser(userOf(['Jain']))).toEqual(['Jain']);
  for (const user of [null, userOf(['  ']), userOf(undefined)]) {
    expect(kotQuickTextsFromUser(user)).toEqual(DEFAULT_KOT_QUICK_TEXTS);
  }
});

test.each([
  ['Less spicy', 'No onion', 'Less spicy; No onion'],
  ['NO ONION please', 'No onion', 'NO ONION please'],
  ['', ' No onion ', 'No onion'],
  [' Less spicy ', '  ', 'Less spicy'],
  [null, null, ''],
  ['x'.repeat(300), 'No onion', `${'x'.repeat(300)}; No onion`],
])('to "%s" a tap adds "%s"', (note, text, result) => {
  expect(appendKotQuickText(note, text)).toBe(result);
});
