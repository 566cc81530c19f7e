import type { PosOrderItem } from '@/domain/orders/types';
import { cartLinesFromOrderPayload } from './cartLines';
import { kotLinesFromOrderPayload } from './kotLines';
import { thermalPrintLineName, thermalPrintName, transliterateDevanagari } from './printableNames';

test.each([
  ['पनीर', 'paneer'],
  ['पनीर टिक्का', 'paneera tikkaa'],
  ['ज्ञान', 'gyaan'],
  ['क्षमा', 'kshmaa'],
  ['पंजाबी', 'pnjaabee'],
  ['ऑमलेट १२  (half)', 'maleta 12 (half)'],
  ['चाय ☕', 'chaaya'],
])('%s in Latin letters is %s', (text, latin) => {
  expect(transliterateDevanagari(text)).toBe(latin);
});

test.each<[name: string, roman: string, printed: string, ascii: string]>([
  ['पनीर टिक्का', ' Paneer Tikka ', 'Paneer Tikka', 'Paneer Tikka'],
  ['पनीर', 'Panīr', 'पनीर', 'paneer'],
  ['ਲੱਸੀ', '', 'ਲੱਸੀ', 'Item'],
  ['Café 辣', '', 'Café 辣', 'Caf'],
  ['☕☕', '', '☕☕', 'Item'],
  ['  ', '', 'Item', 'Item'],
])('%p with the Latin name %p prints as %p', (name, roman, printed, ascii) => {
  expect(thermalPrintName(name, roman)).toBe(printed);
  expect(thermalPrintName(name, roman, 'Item', { asciiOnly: true })).toBe(ascii);
});

const lassi = { name: 'लस्सी', nameRoman: 'Lassi', price: 60 };

test.each<[PosOrderItem, string]>([
  [{ menuItem: lassi, snapshotName: 'लस्सी (Large)' }, 'Lassi (Large)'],
  [{ menuItem: { name: 'Lassi' }, snapshotName: 'Lassi (Large)' }, 'Lassi (Large)'],
  [{ menuItem: { name: 'Thali (Veg)', nameRoman: 'Veg Thali' }, snapshotName: 'Thali (Veg)' }, 'Veg Thali'],
])('%j tells its size on the kitchen ticket and on the bill of its table: %s', (line, printed) => {
  const order = { items: [line] };
  expect(kotLinesFromOrderPayload(order)[0]?.menuItem.name).toBe(printed);
  expect(thermalPrintLineName(cartLinesFromOrderPayload(order)[0])).toBe(printed);
});

test('the lines of a kitchen ticket', () => {
  const order = {
    items: [
      { menuItem: { name: 'चाय', nameRoman: 'Chai', price: 20 }, quantity: 0 },
      { menuItem: { name: 'चाय', nameRoman: 'Chai', price: 20 }, nameRoman: '', quantity: 2.5, price: 25 },
      { menuItem: 'gone', snapshotName: 'Masala Chai', quantity: -3, notes: 'hot' },
      { quantity: 1 },
    ],
  };
  expect(
    kotLinesFromOrderPayload(order).map((line) => [line.quantity, line.menuItem.name, line.price]),
  ).toEqual([
    [1, 'Chai', 20],
    [2.5, 'चाय', 25],
    [1, 'Masala Chai', 0],
    [1, 'Item', 0],
  ]);
  // For letters that no font has.
  const chai = { name: 'چائے', nameHi: 'चाय' };
  expect(kotLinesFromOrderPayload({ items: [{ menuItem: chai }] })[0]?.menuItem).toMatchObject(chai);
  expect(kotLinesFromOrderPayload(null)).toEqual([]);
});
