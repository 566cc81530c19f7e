import { QueryClient } from '@tanstack/react-query';
import type { PosOrder } from '@/domain/orders/types';
import { sandbox } from '@/platform/sandbox';
import { attachQueryClient } from '@/server/cache/queryClientSingleton';
import { setCachedUserJson } from '@/server/session/cachedUser';
import {
  patchDecrementTableActiveOrderCount,
  patchTableActiveOrderCount,
  patchTableActiveOrderCountFromOrdersCache,
  patchTablesListCurrentOrder,
  patchTablesQrAcceptOptimistic,
  releaseTableOfOrder,
  tableNumberOf,
} from './cachedTables';
import { saveDineIn } from './dineIn/dineInStorage';
import { useDineInStore } from './dineIn/dineInStore';
import { applyTableOccupancyDisplayMerge } from './releasedTables';
import type { TableRow } from './types';

const client = new QueryClient({ defaultOptions: { queries: { gcTime: Number.POSITIVE_INFINITY } } });
const TABLES = ['tables', 'default'];

const A = 'a'.repeat(24);
const running: PosOrder = {
  _id: A,
  status: 'preparing',
  totalAmount: 100,
  orderType: 'dine-in',
  tableId: 't1',
};
const waiting: PosOrder = { _id: 'guest', customerTableQrOrder: true, status: 'pending' };
const other: TableRow = { _id: 't2', currentOrder: { ...running, _id: 'other' }, activeOrderCount: 1 };

/** What becomes of a table's row. */
function rowAfter(row: TableRow, change: () => void): TableRow | undefined {
  client.setQueryData(TABLES, [{ _id: 't1', ...row }, other]);
  change();
  const [changed, untouched] = client.getQueryData<TableRow[]>(TABLES) ?? [];
  expect(untouched).toBe(other);
  return changed;
}

beforeEach(() => {
  jest.useFakeTimers();
  attachQueryClient(client);
  client.clear();
  useDineInStore.getState().reset();
});
afterAll(() => client.clear());

test('an order found on the server takes its place at the table', () => {
  const found = rowAfter({ currentOrder: 'x', activeOrderCount: 2 }, () =>
    patchTablesListCurrentOrder(' t1', running),
  );
  expect(found).toEqual({ _id: 't1', activeOrderCount: 2, currentOrder: running });
});

describe('the number of open orders', () => {
  const free = { currentOrder: null, pendingCustomerQrOrder: null, activeOrderCount: 0 };
  const paid = { currentOrder: { ...running, paymentStatus: 'Paid' }, activeOrderCount: 1 };

  test.each<[string, TableRow, () => void, TableRow]>([
    ['set', { currentOrder: running }, () => patchTableActiveOrderCount('t1', 3), { activeOrderCount: 3 }],
    [
      'none, but one runs',
      { currentOrder: running },
      () => patchTableActiveOrderCount('t1', 0),
      { activeOrderCount: 1 },
    ],
    [
      'none, but a guest waits',
      { pendingCustomerQrOrder: waiting, activeOrderCount: 2 },
      () => patchTableActiveOrderCount('t1', -4),
      { activeOrderCount: 2 },
    ],
    ['none, what it shows is paid', paid, () => patchTableActiveOrderCount('t1', 0), free],
    [
      'one less',
      { currentOrder: running, activeOrderCount: 2 },
      () => patchDecrementTableActiveOrderCount('t1'),
      { activeOrderCount: 1 },
    ],
    ['the last one', { currentOrder: running }, () => patchDecrementTableActiveOrderCount('t1'), free],
  ])('%s', (_name, row, change, expected) => {
    expect(rowAfter(row, change)).toEqual({ _id: 't1', ...row, ...expected });
  });

  test('counted in the cached orders, when there are any', () => {
    const recount = () => patchTableActiveOrderCountFromOrdersCache('t1');
    expect(rowAfter(paid, recount)).toMatchObject(paid);
    client.setQueryData(
      ['orders', {}],
      [running, { ...running, _id: 'b' }, { ...running, _id: 'c', tableId: 't2' }],
    );
    expect(rowAfter(paid, recount)?.activeOrderCount).toBe(2);
    client.setQueryData(['orders', {}], [{ ...running, tableId: 't9' }]);
    expect(rowAfter({ currentOrder: running, activeOrderCount: 1 }, recount)?.activeOrderCount).toBe(1);
    expect(rowAfter(paid, recount)).toMatchObject(free);
  });
});

describe('an accepted guest order', () => {
  const accepted = { status: 'confirmed', sendToKitchen: true };
  const accept = () => patchTablesQrAcceptOptimistic('t1', 'guest', accepted);

  test.each<[string, TableRow, TableRow]>([
    ['waited', { pendingCustomerQrOrder: waiting }, { currentOrder: { ...waiting, ...accepted } }],
    [
      'waited, known by its id',
      { pendingCustomerQrOrder: 'guest' },
      { currentOrder: { _id: 'guest', ...accepted } },
    ],
    ['waited in the other place', { currentOrder: waiting }, { currentOrder: { ...waiting, ...accepted } }],
    [
      'is an addition to what runs',
      { currentOrder: { ...running, _id: 'guest' }, pendingCustomerQrOrder: waiting },
      { currentOrder: { ...running, _id: 'guest', ...accepted, guestQrAddOnPending: false } },
    ],
  ])('%s', (_name, row, expected) => {
    expect(rowAfter(row, accept)).toEqual({ _id: 't1', pendingCustomerQrOrder: null, ...expected });
  });

  test('that the table doesn’t show changes nothing, and a refusal puts everything back', () => {
    const row = { _id: 't1', currentOrder: running, pendingCustomerQrOrder: null };
    expect(rowAfter(row, accept)).toEqual(row);
    expect(rowAfter({ pendingCustomerQrOrder: waiting }, () => accept()())).toEqual({
      _id: 't1',
      pendingCustomerQrOrder: waiting,
    });
  });
});

test('an order closed with an addition waiting leaves the other guests at the table', () => {
  const closed: PosOrder = { ...running, guestQrAddOnPending: true, customerTableQrOrder: true };
  client.setQueryData(
    ['orders', {}],
    [
      { ...closed, isPaid: true },
      { ...running, _id: 'b' },
    ],
  );
  const row = { currentOrder: closed, pendingCustomerQrOrder: closed, activeOrderCount: 2 };
  const shown = rowAfter(row, () => releaseTableOfOrder('t1', A));
  expect(applyTableOccupancyDisplayMerge([shown])).toMatchObject([{ activeOrderCount: 1 }]);
});

test('a table freed here shows free at once, and for a while against the server’s older list', () => {
  client.setQueryData(['orders', {}], [{ ...running, isPaid: true }]);
  const row: TableRow = { _id: 't1', currentOrder: running, activeOrderCount: 1 };
  const shown = rowAfter(row, () => releaseTableOfOrder('t1', A));
  expect(shown).toMatchObject({ currentOrder: null, activeOrderCount: 0 });
  // The screen draws the emptied row before the server's next list comes.
  expect(applyTableOccupancyDisplayMerge([shown, other])).toEqual([shown, other]);

  const display = (fresh: TableRow) => applyTableOccupancyDisplayMerge([fresh])[0];
  expect(display({ ...row, currentOrder: A, pendingCustomerQrOrder: waiting })).toMatchObject({
    currentOrder: null,
    activeOrderCount: 0,
    pendingCustomerQrOrder: null,
  });
  expect(display({ ...row, activeOrderCount: 2, pendingCustomerQrOrder: waiting })).toMatchObject({
    currentOrder: null,
    activeOrderCount: 1,
    pendingCustomerQrOrder: waiting,
  });
  const next = { ...row, currentOrder: { ...running, _id: 'next' } };
  expect(display(next)).toBe(next);
  jest.advanceTimersByTime(240_001);
  expect(display(row)).toBe(row);
});

test('what waits for the server names its table also after a start without internet', async () => {
  setCachedUserJson(JSON.stringify({ _id: 'meera', restaurantId: 'r' }));
  client.setQueryData(TABLES, [{ _id: 't1', tableNumber: 7 }]);
  const payment = { kind: 'pay', paymentMethod: 'upi', amount: 75 } as const;
  useDineInStore.setState({ writes: [{ key: 'k', tableId: 't1', orderId: A, ...payment }] });
  await saveDineIn();
  client.clear();
  const [stored] = JSON.parse(sandbox.memory<string>('storage').get('tavolex-dine-in-unsynced-v1')!);
  expect(tableNumberOf(stored.writes[0])).toBe('7');
});
