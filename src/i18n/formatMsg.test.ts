/*
 * Checks how placeholders are filled, including missing, unused and repeated names and the
 * difference between `{a}` and `{A}`. The last row holds `$&` and `$1`, which a plain replacement
 * string would expand.
 */
import { formatMsg } from './formatMsg';

test.each([
  ['{count} seats', { count: 4 }, '4 seats'],
  ['{amount} {unit} in stock', { unit: 'kg', amount: 2.5 }, '2.5 kg in stock'],
  ['{table} · Table cleared.', {}, '{table} · Table cleared.'],
  ['Table', { table: 'T4' }, 'Table'],
  ['{a}, {a} and {A}', { a: 'one' }, 'one, one and {A}'],
  ['Delete {name}?', { name: 'Tea $& $1' }, 'Delete Tea $& $1?'],
])('%s with %j', (template, values, text) => {
  expect(formatMsg(template, values)).toBe(text);
});
