import type { CreateOrderPayload, PosOrder } from '@/domain/orders/types';
import { EMPTY_ROW } from './dineInRows';
import type { DineInState, DineInWrite } from './dineInTypes';
import { type Answer, dismissWrite, settleWrite } from './dineInWrites';

const body = { items: [{ menuItem: 'tea', name: 'Tea', price: 20, quantity: 1, notes: '' }] };
const lines = (key: string, orderId: string): DineInWrite => ({
  key,
  tableId: 't1',
  orderId,
  kind: 'lines',
  body: body as unknown as CreateOrderPayload,
});
const free = (orderId: string): DineInWrite => ({ key: 'f', tableId: 't1', orderId, kind: 'free' });
const pay = (orderId: string): DineInWrite => ({
  key: 'p',
  tableId: 't1',
  orderId,
  kind: 'pay',
  paymentMethod: 'cash',
  amount: 20,
});

const X: PosOrder = {
  _id: 'X',
  status: 'confirmed',
  items: [{ snapshotName: 'Cake', price: 50, quantity: 1 }],
};
const waiting: PosOrder = { _id: 'G', status: 'pending', customerTableQrOrder: true };
const taken: Answer = { status: 409, openOrders: [waiting, X] };

/** What is left of the writes after the answer to the first of them, as "key→order". */
function after(writes: DineInWrite[], answer: Answer): string {
  const row = { ...EMPTY_ROW, orderId: writes[0]!.orderId, sentItems: [], billGenerated: true };
  const state: DineInState = {
    activeTableId: null,
    activeTableName: '',
    taps: 0,
    tableOrders: { t1: row },
    typedAtMs: {},
    writes,
    tickets: [],
    releasedOrders: {},
    newestCopies: {},
    typedInfo: {},
    acceptedAdditions: {},
  };
  const settled = settleWrite(state, writes[0]!, answer, 0);
  const shown = settled.tableOrders.t1!.sentItems.map(({ menuItem, quantity }) => quantity + menuItem.name!);
  return [...settled.writes.map(({ key, orderId }) => `${key}→${orderId}`), `shows ${shown}`].join(', ');
}

describe('lines of a new order', () => {
  const first = lines('a', 'local:a');
  const second = lines('b', 'local:a');

  test.each<[string, DineInWrite[], Answer, string]>([
    ['taken', [first], { status: 200, order: X }, 'shows 1Cake'],
    ['taken, more to come', [first, second], { status: 200, order: X }, 'b→X, shows '],
    ['taken, says a reply without an order', [first], { status: 200, order: null }, 'a→local:a, shows '],
    ['the table has an order', [first, second], taken, 'a→X, b→X, shows 1Cake,2Tea'],
    [
      'the table has an order, but these are paid for',
      [first, pay('local:a')],
      taken,
      'a→local:a, p→local:a, shows ',
    ],
    ['the table has an order that was closed here', [first, free('X')], taken, 'a→local:a, f→X, shows '],
    ['refused', [first], { status: 422 }, 'a→local:a, shows '],
    ['refused, and the table was freed', [first, second, free('local:a')], { status: 422 }, 'shows '],
    [
      'no clear answer, and the table was freed',
      [first, free('local:a')],
      { status: 503 },
      'a→local:a, f→local:a, shows ',
    ],
  ])('%s', (_name, writes, answer, expected) => {
    expect(after(writes, answer)).toBe(expected);
  });
});

describe('lines for an order of the server', () => {
  test.each<[string, DineInWrite[], Answer, string]>([
    ['taken', [lines('a', 'X')], { status: 200, order: X }, 'shows 1Cake'],
    ['it has ended', [lines('a', 'X'), pay('X')], { status: 409 }, 'a→local:a, p→local:a, shows 1Tea'],
    ['it has ended, and the table was freed', [lines('a', 'X'), free('X')], { status: 404 }, 'f→X, shows '],
    ['no clear answer', [lines('a', 'X')], { status: 500 }, 'a→X, shows '],
  ])('%s', (_name, writes, answer, expected) => {
    expect(after(writes, answer)).toBe(expected);
  });
});

test.each<[string, DineInWrite, Answer, isOver: boolean]>([
  ['paid', pay('X'), { status: 200 }, true],
  ['cancelled elsewhere, so there is nothing to pay', pay('X'), { status: 409 }, true],
  ['payment not taken now', pay('X'), { status: 403 }, false],
  ['free already', free('X'), { status: 400, message: 'No running order on this table.' }, true],
  ['not freed', free('X'), { status: 400, message: 'Choose the order to close.' }, false],
])('%s', (_name, write, answer, isOver) => {
  expect(after([write], answer)).toBe(isOver ? 'shows ' : `${write.key}→X, shows `);
});

test.each<[string, DineInWrite[], string]>([
  ['a payment: its order runs on', [pay('X'), lines('b', 'X')], 'b→X'],
  [
    'the dishes of a new order: all that was done to it goes too',
    [lines('a', 'local:a'), pay('local:a')],
    '',
  ],
  ['dishes that were added', [lines('a', 'X'), pay('X')], 'p→X'],
])('staff dismiss %s', (_name, writes, left) => {
  const state = {
    tableOrders: {},
    writes,
    tickets: [],
    releasedOrders: { [writes[0]!.orderId]: 1 },
  } as unknown as DineInState;
  const dismissed = dismissWrite(state, writes[0]!.key);
  expect(dismissed.writes.map(({ key, orderId }) => `${key}→${orderId}`).join(', ')).toBe(left);
  expect(dismissed.releasedOrders).toEqual({});
});
