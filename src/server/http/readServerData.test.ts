/*
 * Checks both sides of the clean-up of server data: odd fields take the form that screens expect,
 * and sound data passes through untouched.
 */
import { readServerData } from './readServerData';

test('an order with odd fields becomes one that every screen can show', () => {
  const order = {
    _id: 'o1',
    customerName: 4711,
    customerPhone: 9000000001,
    customerNotes: { text: 'x' },
    tableName: '\u202E2T',
    orderNumber: 12,
    items: [null, { snapshotName: { en: 'Tea' }, quantity: 2, notes: 7 }, 'tea'],
    qrOrderSegments: [null, ...[7, true, 'tea', null, { a: 1 }].map((items) => ({ items }))],
    table: null,
  };
  // Numbers become text only under name, phone and note keys, so orderNumber stays 12. Entries
  // that aren't records leave their list, while a segment whose items are no list stays with an
  // empty one.
  expect(readServerData({ success: true, data: [order] })).toEqual({
    success: true,
    data: [
      {
        _id: 'o1',
        customerName: '4711',
        customerPhone: '9000000001',
        customerNotes: '',
        tableName: '2T',
        orderNumber: 12,
        items: [{ snapshotName: '', quantity: 2, notes: '7' }],
        qrOrderSegments: Array(5).fill({ items: [] }),
        table: null,
      },
    ],
  });
});

test.each([7, true, 'tea', null, { a: 1 }])('no order has %j as its guests’ turns', (qrOrderSegments) => {
  expect(readServerData({ qrOrderSegments })).toEqual({ qrOrderSegments: [] });
});

test('all else stays as it is', () => {
  const data = {
    nameOnlyDineIn: true,
    settings: { announceCustomerName: false, maxItems: 5 },
    customerName: null,
    notes: [{ text: 'Likes the window' }],
    items: [{ name: 'चाय ☕', price: { $numberDecimal: '12.50' } }],
  };
  // The clean-up works in place, so only a copy taken beforehand can show that no field changed.
  const before = structuredClone(data);
  expect(readServerData(data)).toBe(data);
  expect(data).toEqual(before);
  for (const body of [null, '', 5, undefined]) expect(readServerData(body)).toBe(body);
});
