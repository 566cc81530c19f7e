import type { CartLine, PosOrder } from '@/domain/orders/types';
import {
  cartLinesFromOrderPayload,
  mergeDineInCartLines,
  mergedDineInTotal,
  readCartLines,
} from './cartLines';
import { resolveOrderLineItems } from './lineItems';

const line = (id: string, name: string, price: number | undefined, quantity = 1, notes = ''): CartLine => ({
  menuItem: { _id: id, name, price: 50 },
  price,
  quantity,
  notes,
});

test('units that were added at another price or in another size stay apart, and all others keep each note', () => {
  const sent = [
    line('tea', 'Tea', 100, 1, 'nut allergy'),
    line('tea', 'Tea (Large)', 150),
    line('', 'Cake', 30, 1, 'candle'),
  ];
  const added = [line('tea', 'Tea', 110, 2), line('tea', 'Tea', 100, 3, 'hot'), line('', 'cake ', 30)];
  const merged = mergeDineInCartLines(sent, [...added, line('tea', 'Tea', 100, -1), line('', '', 5)]);
  expect(
    merged.map(({ menuItem, price, quantity, notes }) => [menuItem.name, price, quantity, notes]),
  ).toEqual([
    ['Tea', 100, 4, 'nut allergy\nhot'],
    ['Tea (Large)', 150, 1, ''],
    ['Cake', 30, 1, 'candle'],
    ['Tea', 110, 2, ''],
    ['cake ', 30, 1, ''],
  ]);
  expect(mergedDineInTotal(sent, added)).toBe(100 + 150 + 30 + 220 + 300 + 30);
});

test('so do sizes at one price, and dishes typed by hand', () => {
  const lines = [
    line('tea', 'Tea', 20),
    line('tea', 'Tea (Iced)', 20),
    line('', 'Cake', 20),
    line('', 'Bun', 20),
  ];
  expect(mergeDineInCartLines(lines)).toEqual(lines);
});

test('of lines that were kept, maybe by another version of the app, those count that are lines', () => {
  const tea = line('tea', 'Tea', 20, 2, 'hot');
  const kept = [
    tea,
    { ...tea, quantity: '3', notes: null },
    { ...tea, quantity: 0 },
    { quantity: 1 },
    'tea',
    null,
  ];
  expect(readCartLines(kept)).toEqual([tea, { ...tea, quantity: 3, notes: '' }]);
  expect(readCartLines({ tea })).toEqual([]);
});

test('a missing price is the menu’s, a price of 0 is not', () => {
  expect(mergedDineInTotal([line('a', 'A', undefined)], [line('a', 'A', 0), line('b', 'B', 0.1, 3)])).toBe(
    50.3,
  );
});

test('a server order becomes lines that keep the size', () => {
  const order: PosOrder = {
    guestQrAddOnPending: true,
    items: [
      {
        menuItem: { _id: 'tea', name: 'Tea', price: 20 },
        snapshotName: 'Tea (Large)',
        quantity: 2.5,
        price: 30,
      },
      { menuItem: 'gone', price: 120, quantity: 0, awaitingGuestQrAddonAccept: true, notes: 'hot' },
    ],
  };
  expect(cartLinesFromOrderPayload(order)).toEqual([
    { menuItem: { _id: 'tea', name: 'Tea (Large)', price: 20 }, quantity: 2.5, price: 30, notes: '' },
    { menuItem: { name: 'Item', price: 120 }, quantity: 1, price: 120, notes: 'hot' },
  ]);
  expect(cartLinesFromOrderPayload(order, 'pendingGuestQrAddon')).toHaveLength(1);
  expect(
    cartLinesFromOrderPayload({ ...order, guestQrAddOnPending: 'true' }, 'pendingGuestQrAddon'),
  ).toHaveLength(2);
});

test('lines as the server takes them', () => {
  const custom = { menuItem: { _id: 'custom-1', name: ' ', price: 30 }, price: 0, quantity: 1, notes: 'x' };
  const byId = { menuItem: { id: 'custom-2', price: 20 }, quantity: 1, notes: '' };
  expect(resolveOrderLineItems([line('k7', ' Tea ', undefined, 2), custom, byId])).toEqual([
    {
      menuItem: 'k7',
      quantity: 2,
      notes: '',
      source: 'catalog',
      name: 'Tea',
      snapshotName: 'Tea',
      price: 50,
      snapshotPrice: 50,
    },
    { menuItem: 'custom-1', quantity: 1, notes: 'x', isCustom: true, isCustomItem: true, customName: '' },
    { menuItem: 'custom-2', quantity: 1, notes: '', source: 'catalog', price: 20, snapshotPrice: 20 },
  ]);
  expect(resolveOrderLineItems([byId], { includeMenuItemId: true })[0]?.menuItemId).toBe('custom-2');
});
