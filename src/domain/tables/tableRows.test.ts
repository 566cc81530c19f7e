/*
 * Checks how rows of the tables list become what the tiles show. It starts with the helpers that
 * read one row, goes on to the overlay of what was typed or sent here, and ends with the whole
 * assembly from rows, orders lists and verified counts. The cases share a few fixture orders and
 * spread them into new objects instead of changing them. The seating mode lives in the auth store,
 * outside the rows, so it is set again before each test.
 */
import type { PosOrder } from '@/domain/orders/types';
import { translations } from '@/i18n';
import { useAuthStore } from '@/server/session/authStore';
import { mergeDineInRunningOrdersIntoTables } from './dineIn/dineInOverlay';
import { EMPTY_ROW } from './dineIn/dineInRows';
import type { TableOrderRow } from './dineIn/dineInTypes';
import { assembleTableRows, tileFactsOf } from './tableRows';
import {
  deriveDisplayStatus,
  isOccupied,
  latestPendingGuestQrForTable,
  orderTotalFromCurrentOrder,
  resolveGuestQrActionOrderId,
  type TableDisplayStatus,
  tableOrderForRunningMeta,
} from './tableStatus';
import { getSectionGroupSummary, tableLabel, tableShapeLabel } from './tableTexts';
import type { TableRow } from './types';

/**
 * A pending order given as a bare string counts only if isServerId accepts it, so the cases with
 * an id alone need ids of this form.
 */
const A = 'a'.repeat(24);
const B = 'b'.repeat(24);
const running: PosOrder = { _id: A, status: 'preparing', totalAmount: 500, createdBy: 'u1', tableId: 't1' };
const waiting: PosOrder = { _id: B, status: 'pending', customerTableQrOrder: true, tableId: 't1' };
/**
 * The status stays "preparing", so only paymentStatus can tell that this order has ended.
 */
const paid: PosOrder = { ...running, paymentStatus: 'paid' };

/**
 * Without an argument the mode is undefined, which the tests take as one order for each table.
 * Resetting it before each test keeps the shared seating case from leaking into the next.
 */
const seat = (qrOrderMode?: 'SHARED_SEATING') =>
  useAuthStore.setState({ user: { _id: 'u1', restaurant: { _id: 'r1', settings: { qrOrderMode } } } });
beforeEach(() => seat());

// Each case gives a row, the expected status and, if needed, what the orders lists know. With one
// of two orders paid, the carried order no longer runs, but the count of 2 still makes the table
// occupied.
test.each<[string, TableRow, TableDisplayStatus, PosOrder[]?]>([
  ['the table’s own word counts only without an order', { status: 'occupied' }, 'available'],
  ['reserved', { status: 'Reserved' }, 'reserved'],
  ['reserved, but somebody eats there', { status: 'reserved', currentOrder: running }, 'occupied'],
  ['paid', { currentOrder: paid, activeOrderCount: 0 }, 'available'],
  ['called off', { currentOrder: { ...running, status: 'Cancelled' } }, 'available'],
  ['ended', { currentOrder: { ...running, status: 'completed' } }, 'available'],
  ['one of two has paid', { currentOrder: paid, activeOrderCount: 2 }, 'occupied'],
  ['an id alone', { currentOrder: A, activeOrderCount: 0 }, 'available'],
  ['a guest waits', { status: 'reserved', pendingCustomerQrOrder: waiting }, 'qr_pending'],
  ['a guest’s order by its id', { pendingCustomerQrOrder: B, activeOrderCount: 1 }, 'qr_pending'],
  ['the same without any open order', { pendingCustomerQrOrder: B, activeOrderCount: 0 }, 'available'],
  [
    'beside another order',
    { pendingCustomerQrOrder: B, currentOrder: running, activeOrderCount: 1 },
    'occupied',
  ],
  ['only the orders list knows of the guest', { currentOrder: running }, 'qr_pending', [waiting]],
])('%s', (_name, row, status, orders = []) => {
  // The row needs the id "t1" because the waiting order in the list is found by its table id, not
  // by anything that the row names.
  expect(deriveDisplayStatus({ _id: 't1', ...row }, orders)).toBe(status);
});

test('a tile shows the total and the order that its status is about', () => {
  // Totals are rounded to whole rupees, and a half goes up.
  expect(orderTotalFromCurrentOrder({ totalAmount: 120.5 })).toBe(121);
  const lines = [
    { price: 45.5, quantity: 1 },
    { menuItem: { price: 10 }, quantity: 2 },
  ];
  // A total of 0 counts as not told, so the lines are added up: 45.5 + 2 × 10 = 65.5, rounded to
  // 66. The second line has its price only on the menu item.
  expect(orderTotalFromCurrentOrder({ totalAmount: 0, items: lines as PosOrder['items'] })).toBe(66);
  const row = { currentOrder: running, pendingCustomerQrOrder: waiting };
  expect(tableOrderForRunningMeta(row, 'qr_pending')).toBe(waiting);
  expect(tableOrderForRunningMeta(row, 'occupied')).toBe(running);
  // Of a bare id neither total nor time is known. Falling back to the running order would show
  // figures of a different order under the waiting status.
  expect(tableOrderForRunningMeta({ ...row, pendingCustomerQrOrder: B }, 'qr_pending')).toBeNull();
});

test('accepting and rejecting are about the chosen order, the row’s, or the newest that waits', () => {
  const at = (_id: string, createdAt?: string) => ({ ...waiting, _id, createdAt });
  // Two orders share the latest date, and the later one in the list wins the tie. The undated
  // order stands last, so it would win if it didn't count as older than the dated ones.
  const orders = [at('old', '2026-01-01'), at('new', '2026-01-02'), at('same', '2026-01-02'), at('undated')];
  expect(latestPendingGuestQrForTable('t1', orders)?._id).toBe('same');
  const row = { _id: 't1', currentOrder: running };
  expect(resolveGuestQrActionOrderId(row, ' chosen ', orders)).toBe('chosen');
  expect(resolveGuestQrActionOrderId({ ...row, pendingCustomerQrOrder: waiting }, '', orders)).toBe(B);
  // A bare id is taken at its word, even with an empty orders list.
  expect(resolveGuestQrActionOrderId({ ...row, pendingCustomerQrOrder: B }, null, [])).toBe(B);
  const accepted = { ...waiting, status: 'confirmed' };
  expect(resolveGuestQrActionOrderId({ ...row, pendingCustomerQrOrder: accepted }, null, [])).toBe('');
  // An accepted order waits again once a guest adds to it, and it is then found even as the row's
  // running order.
  const added = { ...accepted, guestQrAddOnPending: true };
  expect(resolveGuestQrActionOrderId({ _id: 't1', currentOrder: added }, null, [])).toBe(B);
  expect(resolveGuestQrActionOrderId(row, null, orders)).toBe('same');
  expect(resolveGuestQrActionOrderId(row, null, [running])).toBe('');
});

test('tables are named and described in the user’s words', () => {
  const { en } = translations;
  // A name that starts with "t" in either case gets no second one. Without a number the last four
  // characters of the id serve, so "00ab12" gives "Tab12".
  expect([{ tableNumber: 12 }, { tableNumber: 't4' }, { _id: '00ab12' }, {}].map(tableLabel)).toEqual([
    'T12',
    't4',
    'Tab12',
    'T?',
  ]);
  const shapes = [{ shape: 'ROUND' }, { tableShape: 'Oval' }, { capacity: 8 }, { capacity: 2 }, {}];
  expect(shapes.map((row) => tableShapeLabel(row, en))).toEqual(['Round', 'Oval', 'Long', 'Round', 'Square']);
  const rows = [
    {},
    {},
    { pendingCustomerQrOrder: waiting },
    { currentOrder: running },
    { status: 'cleaning' },
  ];
  // The table being cleaned counts in the total of 5 but in none of the groups, which add up to 4.
  expect(getSectionGroupSummary(rows, en, [])).toBe('5 tables · 2 avail · 1 pend · 1 busy');
});

describe('what was typed and sent here lies over the server’s rows', () => {
  const line = (price: number) => ({
    menuItem: { _id: 'd1', name: 'Dal', price },
    quantity: 1,
    price,
    notes: '',
  });
  // Lines in `items` are typed but not sent yet; `sentItems` below are the sent ones, tied to an
  // order by `orderId`.
  const typed = (price: number, row: Partial<TableOrderRow> = {}) => ({
    t1: { ...EMPTY_ROW, items: [line(price)], ...row },
  });
  const sent = (price: number, orderId: string) => ({
    t1: { ...EMPTY_ROW, sentItems: [line(price)], orderId },
  });
  const shown = (row: TableRow, orders: Record<string, TableOrderRow>) =>
    mergeDineInRunningOrdersIntoTables([{ _id: 't1', ...row }], orders)[0]!;

  // Typed lines add to a running order: 500 + 70 = 570. Sent lines of that same order must not
  // count twice, so 500 sent and 70 typed also give 570, not 1070.
  test.each<[string, TableRow, Record<string, TableOrderRow>, object]>([
    ['typed at a free table', {}, typed(70), { _id: 'local:session:t1', totalAmount: 70, status: 'pending' }],
    [
      'typed where another tablet’s order runs',
      { currentOrder: running },
      typed(70),
      { _id: A, totalAmount: 570 },
    ],
    ['typed after the last guests have paid', { currentOrder: paid }, typed(70), { totalAmount: 70 }],
    ['sent, not on the server yet', {}, sent(240, 'local:k'), { _id: 'local:k', totalAmount: 240 }],
    [
      'more typed for the same order',
      { currentOrder: running },
      typed(70, { sentItems: [line(500)], orderId: A }),
      { totalAmount: 570 },
    ],
    ['another order than the server’s', { currentOrder: running }, sent(240, B), { totalAmount: 500 }],
    [
      'the same, whose total the server doesn’t tell',
      { currentOrder: { ...running, totalAmount: 0 } },
      sent(240, B),
      { totalAmount: 240 },
    ],
    [
      'the server names the order only',
      { currentOrder: A, activeOrderCount: 1 },
      sent(240, A),
      { _id: A, totalAmount: 240 },
    ],
  ])('%s', (_name, row, orders, order) => {
    const merged = shown(row, orders);
    expect(merged.currentOrder).toMatchObject(order);
    expect(merged.activeOrderCount).toBe(1);
    expect(isOccupied(merged)).toBe(true);
  });

  test('but not over a guest’s order that waits for staff', () => {
    const row: TableRow = { _id: 't1', pendingCustomerQrOrder: waiting };
    // The very same row object has to come back, not an equal copy.
    expect(mergeDineInRunningOrdersIntoTables([row], typed(70))[0]).toBe(row);
  });
});

describe('a table that the list has wrong', () => {
  // By default no orders are known, the guests' orders have not been fetched (null) and the server
  // has counted nothing.
  const assemble = (
    row: TableRow,
    {
      orders = [] as PosOrder[],
      guestOrders = null as PosOrder[] | null,
      verified = {} as Record<string, number>,
    },
    sessions = {},
  ) =>
    assembleTableRows(
      [{ _id: 't1', ...row }],
      { orders, guestOrders },
      new Map(Object.entries(verified)),
      sessions,
    )[0]!;
  const free = { activeOrderCount: 0, currentOrder: null, pendingCustomerQrOrder: null };
  // An order at another table makes the list non-empty, so that it can tell 0 open orders for "t1"
  // instead of -1.
  const elsewhere = { ...running, _id: 'c'.repeat(24), tableId: 't2', orderType: 'dine-in' };

  test('single order: the orders lists count', () => {
    expect(assemble({ currentOrder: paid, activeOrderCount: 1 }, { orders: [elsewhere] })).toMatchObject(
      free,
    );
    // A list that has not been fetched yet frees nothing, and neither does one without an order that runs.
    expect(assemble({ currentOrder: paid, activeOrderCount: 1 }, {})).toMatchObject({ activeOrderCount: 1 });
    // The list counts 0, but the row carries an order that runs, so the count is raised to 1 and
    // the table stays taken.
    expect(assemble({ currentOrder: running }, { orders: [elsewhere] })).toMatchObject({
      activeOrderCount: 1,
    });
  });

  test('an order of which the row has only the id is shown with what the orders lists know', () => {
    // The type is given because an order from the list replaces the id only if it passes as an
    // open table order.
    const order = { ...running, orderType: 'dine-in' };
    expect(assemble({ currentOrder: A, activeOrderCount: 1 }, { orders: [order] }).currentOrder).toBe(order);
    expect(assemble({ currentOrder: A, activeOrderCount: 1 }, { orders: [] }).currentOrder).toBe(A);
  });

  test('shared seating: the server’s own count decides, but not over what is typed here', () => {
    seat('SHARED_SEATING');
    const row = { currentOrder: running, activeOrderCount: 2 };
    // With a count above 0 the row waits for the server's own count, so even a fetched, empty
    // guest list changes nothing.
    expect(assemble(row, { guestOrders: [] })).toMatchObject(row);
    expect(assemble(row, { verified: { t1: 3 } })).toMatchObject({ activeOrderCount: 3 });
    expect(assemble(row, { verified: { t1: 0 } })).toMatchObject(free);
    // The local row is tied to an order, which counts as a session here and keeps a verified 0
    // from freeing the table.
    expect(assemble(row, { verified: { t1: 0 } }, { t1: { ...EMPTY_ROW, orderId: A } })).toMatchObject({
      currentOrder: running,
    });
    expect(
      assemble({}, { guestOrders: [{ ...waiting, status: 'served' }] }).activeOrderCount,
    ).toBeUndefined();
  });

  test('a guest’s order that waits is no running one, what is added to a running one is', () => {
    // The verified count also turns off the search for waiting orders in the lists, so the pending
    // order can only come from the row's own `currentOrder`.
    const moved = assemble({ currentOrder: waiting, activeOrderCount: 1 }, { verified: { t1: 1 } });
    expect(moved).toMatchObject({ currentOrder: null, pendingCustomerQrOrder: waiting });
    const added = { ...waiting, status: 'preparing', guestQrAddOnPending: true };
    expect(assemble({ currentOrder: added }, { verified: { t1: 1 } }).currentOrder).toMatchObject(added);
    const news = assemble({}, { orders: [waiting] });
    // Filling in from the list makes a new object, hence the comparison by id.
    expect(news.pendingCustomerQrOrder).toMatchObject({ _id: B });
    expect(tileFactsOf([news], [waiting]).statuses.get('t1')).toBe('qr_pending');
  });
});
