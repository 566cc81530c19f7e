/*
 * Checks what a card says about an order: its urgency, badges, summary, lines, details and total,
 * and whether it can be accepted. The orders hold just the fields that a case needs, which also
 * shows how missing fields are treated.
 */
import type { PosOrder } from '@/domain/orders/types';
import { badgesOf, canAccept, detailsOf, linesOf, orderUrgency, summaryOf, totalOf } from './orderFace';

/**
 * Passed to `orderUrgency` as the current time, so the waits below are exact whenever the tests
 * run.
 */
const NOW = Date.UTC(2027, 0, 1, 8);
/**
 * A negative number gives a time still to come: -60 is an hour after `NOW`.
 */
const minutesAgo = (minutes: number) => new Date(NOW - minutes * 60_000).toISOString();

// The waits lie on both sides of the limits of 5, 12 and 15 minutes. The last two rows show that a
// pre-order counts from its scheduled time: 900 minutes since it was made don't matter.
test.each<[PosOrder, string]>([
  [{ status: 'ready', createdAt: minutesAgo(16) }, 'urgent'],
  [{ status: 'ready', createdAt: minutesAgo(6) }, 'warning'],
  [{ status: 'ready', createdAt: minutesAgo(4) }, 'normal'],
  [{ status: 'preparing', orderType: 'dine-in', createdAt: minutesAgo(13) }, 'warning'],
  [{ status: 'preparing', orderType: 'dine-in', createdAt: minutesAgo(11) }, 'normal'],
  [{ status: 'completed', isPaid: true, createdAt: minutesAgo(90) }, 'normal'],
  [{ status: 'cancelled', createdAt: minutesAgo(90) }, 'normal'],
  [{ status: 'ready', createdAt: 'soon' }, 'normal'],
  [{ orderType: 'pre-order', createdAt: minutesAgo(900), scheduledAt: minutesAgo(-60) }, 'normal'],
  [{ orderType: 'pre-order', createdAt: minutesAgo(900), scheduledAt: minutesAgo(20) }, 'warning'],
])('%j is %s', (order, urgency) => {
  expect(orderUrgency(order, NOW)).toBe(urgency);
});

const guest: PosOrder = { _id: 'g', orderType: 'dine-in', customerTableQrOrder: true, status: 'pending' };

// The badge and the button can differ: a served order with a pending add-on is still marked as
// waiting, but can't be accepted from the card.
test.each<[PosOrder, labels: string[], canAccept: boolean]>([
  [guest, ['waits'], true],
  [{ ...guest, status: 'confirmed' }, ['Confirmed'], false],
  [{ ...guest, status: 'confirmed', guestQrAddOnPending: true }, ['waits'], true],
  [{ ...guest, status: 'served', guestQrAddOnPending: true }, ['waits'], false],
  [{ orderType: 'counter', createdBy: 'u', paymentStatus: 'due' }, ['Pending', 'Unpaid'], false],
  [{ status: 'canceled', isPaid: true, createdBy: 'u' }, ['canceled', 'Paid'], false],
  [{ orderType: 'pre-order', preOrderStatus: 'NO_SHOW', createdBy: 'u' }, ['Pending', 'No show'], false],
  [
    { orderType: 'pre-order', status: 'confirmed', preOrderStatus: 'CONFIRMED', createdBy: 'u' },
    ['Confirmed'],
    false,
  ],
])('%j is marked %j', (order, labels, accepts) => {
  expect(badgesOf(order, 'waits').map(({ label }) => label)).toEqual(labels);
  expect(canAccept(order)).toBe(accepts);
});

test('an order that is paid a month later names its day', () => {
  // 08:30 in UTC is 2:00 pm in India, five and a half hours ahead.
  const order: PosOrder = { orderType: 'counter', createdBy: 'u', createdAt: '2026-03-05T08:30:00Z' };
  expect(summaryOf(order, [])).toBe('Counter · 5 Mar 2026, 2:00 pm');
});

test('lines that were taken off are neither shown nor counted', () => {
  const order: PosOrder = {
    table: { tableNumber: 4 },
    orderType: 'dine-in',
    createdBy: 'u',
    items: [
      {
        _id: 'a',
        quantity: 2,
        price: 120,
        snapshotName: 'Biryani (Half)',
        menuItem: { _id: 'm', name: 'Biryani' },
      },
      { _id: 'b', quantity: 0, name: 'Tea' },
      { _id: 'c', qty: 1, snapshotName: '', customName: 'Cake', menuItem: { _id: 'n', name: 'Gift' } },
    ],
  };
  const lines = linesOf(order);
  // The cake is called "Gift" because its empty `snapshotName` still hides `customName`, so the
  // menu's name is next. Its missing price becomes 0.
  expect(lines.map(({ name, quantity, price }) => [name, quantity, price])).toEqual([
    ['Biryani (Half)', 2, 120],
    ['Gift', 1, 0],
  ]);
  // Two biryanis and one cake make 3; the tea has a quantity of 0.
  expect(summaryOf(order, lines)).toBe('Table 4 · Dine-in · 3 items');
});

test('only what is there is told', () => {
  const textsOf = (order: PosOrder) => detailsOf(order).map(({ parts }) => parts.map(({ text }) => text));
  // A subtotal alone explains nothing about the total, and "Dine-in" isn't taken for a guest's
  // name.
  expect(textsOf({ subtotal: 100, customerName: 'Dine-in' })).toEqual([]);
  expect(textsOf({ discountAmount: 50 })).toEqual([['Discount ₹50']]);
  expect(textsOf({ customerPhone: '98', kotNumber: 'K-1', paymentMethod: 'pay_later' })).toEqual([
    ['98'],
    ['K-1', 'Pay later'],
  ]);
  // A total of 0 is a real amount and differs from a missing one.
  expect([totalOf({}), totalOf({ totalAmount: 0 })]).toEqual(['—', '₹0']);
});
