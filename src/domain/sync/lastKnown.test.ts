/*
 * Checks what the lists in `LAST_KNOWN` bring back after a restart. A test fills the query cache,
 * and in some cases the dine-in store with payments not yet sent; `afterRestart` then packs the
 * list, empties the cache and unpacks the records. The client is attached as the shared one, so
 * the code under test reads the same cache. Cache and store are both reset after each test, or a
 * waiting payment would hide orders in the next.
 */
import { QueryClient, type QueryKey } from '@tanstack/react-query';
import { orderKeys } from '@/domain/orders/keys';
import { buildOrdersTabBundleFromList } from '@/domain/orders/rules/tabs';
import type { PosOrder } from '@/domain/orders/types';
import { preOrdersQuery } from '@/domain/preorders/placedPreOrders';
import { TABLES } from '@/domain/tables/cachedTables';
import { useDineInStore } from '@/domain/tables/dineIn/dineInStore';
import type { TableRow } from '@/domain/tables/types';
import { attachQueryClient } from '@/server/cache/queryClientSingleton';
import { entityId } from '@/utils/ids';
import { LAST_KNOWN } from './lastKnown';

const client = new QueryClient();
attachQueryClient(client);
afterEach(() => {
  client.clear();
  useDineInStore.getState().reset();
});

const order = (_id: string, fields: PosOrder = {}): PosOrder => ({
  _id,
  orderType: 'counter',
  createdBy: 'meera',
  status: 'confirmed',
  createdAt: new Date().toISOString(),
  ...fields,
});

/**
 * Fills both places where a pre-order can be: the list of all orders and the list of pre-orders.
 */
function know(allOrders: PosOrder[], preOrders: PosOrder[] = []): void {
  const bundle = buildOrdersTabBundleFromList(allOrders, 24);
  client.setQueryData(orderKeys.tab(24), { bundle, allOrders });
  client.setQueryData(preOrdersQuery.queryKey, preOrders);
}

/** What a screen shows after the next start. */
async function afterRestart<Data>(
  key: QueryKey,
  { isOld = false, onStart }: { isOld?: boolean; onStart?: () => void } = {},
): Promise<Data> {
  // The second part of a key tells the answers apart; the rest, such as the 24 hours of the orders
  // tab, isn't compared.
  const isMeant = ([begin]: readonly [QueryKey, ...unknown[]]) => begin[1] === key[1];
  const list = LAST_KNOWN.find(({ answers }) => answers.some(isMeant))!;
  // The way through JSON leaves only what a stored text can hold: fields that are undefined, for
  // example, are gone.
  const records = JSON.parse(JSON.stringify(list.pack()));
  client.clear();
  // Runs between packing and unpacking, for whatever has changed by the time the app starts again.
  onStart?.();
  const [, unpack] = list.answers.find(isMeant)!;
  return (await unpack(records, { key, isOld })) as Data;
}

test('all orders that are open are kept, and the newest that have ended', async () => {
  const open = Array.from({ length: 150 }, (_, n) => order(`open${n}`));
  // Each is a second older than the one before, so `paid0` is the newest and `paid99` the
  // hundredth.
  const paid = Array.from({ length: 150 }, (_, n) =>
    order(`paid${n}`, { isPaid: true, createdAt: new Date(Date.now() - n * 1000).toISOString() }),
  );
  know([...open, ...paid]);
  const { allOrders } = await afterRestart<{ allOrders: PosOrder[] }>(orderKeys.tab(24));
  const ids = allOrders.map(entityId);
  // 300 orders went in: all 150 open ones stay, and 100 of the 150 paid ones.
  expect(ids).toHaveLength(250);
  expect(ids).toEqual(expect.arrayContaining(['open149', 'paid99']));
});

test('pre-orders show in their newest copy, also on the next day, when other orders don’t', async () => {
  const cake = order('cake', { orderType: 'pre-order', updatedAt: '2027-01-02T10:00:00Z' });
  const changed = { ...cake, totalAmount: 500, updatedAt: '2027-01-02T12:00:00Z' };
  know([changed, order('tea')], [cake]);
  const { queryKey } = preOrdersQuery;
  // The older copy comes from the list of pre-orders, the newer one from all orders. One cake is
  // left, with the amount of 500, and the tea isn't among the pre-orders.
  expect(await afterRestart(queryKey, { isOld: true })).toEqual([changed]);
  know([order('tea')]);
  expect(await afterRestart(orderKeys.tab(24), { isOld: true })).toBeUndefined();
});

test('an order that was closed here doesn’t come back with its table, and on the next day all tables are free', async () => {
  const rows: TableRow[] = ['a', 'b'].map((id) => ({
    _id: `t-${id}`,
    tableNumber: id,
    currentOrder: order(id, { orderType: 'dine-in' }),
    activeOrderCount: 1,
  }));
  const payment = { kind: 'pay', paymentMethod: 'upi', amount: 75 } as const;
  useDineInStore.setState({ writes: [{ key: 'k', tableId: 't-a', orderId: 'a', ...payment }] });
  // Sets the tables anew each time, because `afterRestart` empties the cache.
  const shown = async (isOld: boolean) => {
    client.setQueryData(TABLES, rows);
    const tables = await afterRestart<TableRow[]>(TABLES, { isOld });
    return tables.map(({ currentOrder, activeOrderCount }) => [entityId(currentOrder), activeOrderCount]);
  };
  const free = ['', 0];
  // Table a is free because its payment waits in `writes`, though the cached row still has the
  // order. Table b has none and keeps its order until the next day.
  expect(await shown(false)).toEqual([free, ['b', 1]]);
  expect(await shown(true)).toEqual([free, free]);
});

// The payment is known at only one of the two moments. If it still waits, only unpacking can leave
// the order out; if it has arrived, only packing could, as `writes` is empty by the start. Both
// sides have to check.
test.each([
  ['still waits', false, true],
  ['has arrived', true, false],
])(
  'an order that was paid here isn’t unpaid after the next start, when the payment %s',
  async (_how, isWaitingBefore, isWaitingThen) => {
    const payment = { kind: 'pay', paymentMethod: 'upi', amount: 75 } as const;
    const writes = [{ key: 'k', tableId: 't-a', orderId: 'a', ...payment }];
    const pay = (isWaiting: boolean) => useDineInStore.setState({ writes: isWaiting ? writes : [] });
    pay(isWaitingBefore);
    know([order('a', { orderType: 'dine-in' }), order('b', { orderType: 'dine-in' })]);
    const { allOrders } = await afterRestart<{ allOrders: PosOrder[] }>(orderKeys.tab(24), {
      onStart: () => pay(isWaitingThen),
    });
    expect(allOrders.map(entityId)).toEqual(['b']);
  },
);
