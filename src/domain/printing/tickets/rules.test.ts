import type { PosOrder, PosOrderItem } from '@/domain/orders/types';
import {
  addVersionFromDispatchKey,
  buildQrKotDispatchKey,
  stationFromStaffKotDispatchKey,
} from './dispatchKeys';
import { latestAddOn, qrKotExtensionNo, qrOrderSegmentsFromOrder } from './guestSegments';
import { tableNameFromOrder } from './orderHead';
import { containsLines, deltaItemsFromLastPrinted, itemsOfOrder } from './orderLines';
import { isTargetedKotPoll } from './queueManager';
import { printableLines, readTicketRequest } from './ticketRequest';

test.each([
  [['abc'], 'qr-kot:abc:NEW', 0],
  [['abc', 'add', 3], 'qr-kot:abc:NEW', 0],
  [['abc', 'ADD'], 'qr-kot:abc:ADD:1', 1],
  [['abc', 'ADD', 12], 'qr-kot:abc:ADD:12', 12],
  [['abc', 'CANCEL', 4], 'qr-kot:abc:CANCEL:4', 0],
] as const)('the key of %j is %s', (ticket, key, addVersion) => {
  expect(buildQrKotDispatchKey(...(ticket as [string]))).toBe(key);
  expect(addVersionFromDispatchKey(key)).toBe(addVersion);
});

test.each([
  ['staff-kot:o1:Bar:7', 'bar'],
  ['staff-kot:o1::7', 'kitchen'],
  ['staff-kot:o1', 'kitchen'],
  ['qr-kot:o1:NEW', null],
])('%s is for the station %s', (key, station) => {
  expect(stationFromStaffKotDispatchKey(key)).toBe(station);
});

const line = (name: string, quantity: number, more: PosOrderItem = {}): PosOrderItem => ({
  menuItem: { _id: name.split(' ')[0], name },
  snapshotName: name,
  quantity,
  ...more,
});
const texts = (lines: readonly PosOrderItem[]) =>
  lines.map(({ snapshotName, quantity, notes }) => [quantity, snapshotName, notes].filter(Boolean).join(' '));

test.each<[string, PosOrderItem[], PosOrderItem[], string[]]>([
  ['part of a line', [line('Tea', 3), line('Naan', 1)], [line('Tea', 1)], ['2 Tea', '1 Naan']],
  [
    'one of two equal lines',
    [line('Tea', 2, { notes: 'hot' }), line('Tea', 1)],
    [line('Tea', 2)],
    ['1 Tea hot'],
  ],
  [
    'another size',
    [line('Tea (Small)', 1), line('Tea (Large)', 1)],
    [line('Tea (Large)', 1)],
    ['1 Tea (Small)'],
  ],
  ['everything', [line('Tea', 1)], [line('Tea', 1)], []],
])('with %s printed, the rest is still to print', (_name, items, lastPrintedItems, rest) => {
  expect(texts(deltaItemsFromLastPrinted({ items, lastPrintedItems }, { kotType: 'NEW' }))).toEqual(rest);
});

test('lines are known by their ids, for two lines can hold the same dish', () => {
  const [first, second] = [line('Tea', 1, { _id: '1' }), line('Tea', 2, { _id: '2' })];
  expect(containsLines([second], [first])).toBe(false);
  expect(containsLines([first, second], [first])).toBe(true);
  expect(containsLines([line('Tea', 1)], [line('Tea', 2)])).toBe(false);
});

const ORDER: PosOrder = {
  items: [line('Tea', 1), line('Naan', 2), line('Dal', 1)],
  qrOrderSegments: [
    { kind: 'initial', version: 1, items: [line('Tea', 1)] },
    { version: 2, items: [line('Naan', 2)] },
    { version: 3, items: [line('Dal', 1)], pendingAccept: true },
    { version: 4, items: [] },
  ],
};

test('what guests sent is told apart by its version', () => {
  expect(texts(itemsOfOrder(ORDER, 'ADD', 2))).toEqual(['2 Naan']);
  expect(texts(latestAddOn(ORDER)?.items ?? [])).toEqual(['1 Dal']);
  expect(
    qrOrderSegmentsFromOrder(ORDER).map(({ title, subtitle, items }) => [title, subtitle, items.length]),
  ).toEqual([
    ['Original order', undefined, 1],
    ['Added items · Extension 1', undefined, 1],
    ['Added items · Extension 2', 'Awaiting accept', 1],
  ]);
  expect(qrOrderSegmentsFromOrder(ORDER, 'hi')[1]?.title).toBe('जोड़े गए · एक्सटेंशन 1');
  expect([qrKotExtensionNo('add', 5), qrKotExtensionNo('ADD'), qrKotExtensionNo('NEW', 5)]).toEqual([
    4,
    1,
    null,
  ]);
});

test('what was taken off a running order can’t be told from the order', () => {
  expect(itemsOfOrder({ ...ORDER, status: 'preparing' }, 'CANCEL', 5)).toEqual([]);
  expect(itemsOfOrder({ ...ORDER, status: 'cancelled' }, 'CANCEL', 5)).toHaveLength(3);
});

test('a line without a quantity is one portion, and what nobody has accepted is none', () => {
  const lines = [
    { snapshotName: 'Tea' },
    line('Naan', 0),
    line('Dal', 1, { awaitingGuestQrAddonAccept: true }),
    line('Rice', 1, { quantity: undefined, qty: 3 }),
  ];
  expect(printableLines(lines).map(({ quantity, menuItem }) => [quantity, menuItem.name])).toEqual([
    [1, 'Tea'],
    [3, 'Rice'],
  ]);
});

test.each([
  ['interval_5000ms', {}, false],
  ['interval_5000ms', { orderId: 'o1' }, true],
  ['orderAddOn_immediate', {}, true],
  ['FCM', {}, true],
])('a poll for "%s" with %j prints all it finds: %s', (reason, filter, expected) => {
  expect(isTargetedKotPoll(reason, filter)).toBe(expected);
});

test.each([
  ['7', 'dine-in', 'T7'],
  ['T7', 'dine-in', 'T7'],
  ['Terrace 2', 'dine-in', 'Terrace 2'],
  ['', 'takeaway', 'Takeaway'],
  ['', 'pre-order', 'Pre-order'],
  ['4', 'pre-order', 'Pre-order T4'],
  ['', '', 'Table'],
])('an order at the table "%s", made as "%s", is for "%s"', (tableNumber, orderType, name) => {
  const table = tableNumber ? { _id: 't', tableNumber } : null;
  expect(tableNameFromOrder({ table, orderType })).toBe(name);
  // As the server's print jobs call it.
  if (table && orderType === 'dine-in') {
    expect(readTicketRequest({ tableName: `T${tableNumber}` }).tableName).toBe(name);
  }
});
