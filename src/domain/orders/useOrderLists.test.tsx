/*
 * Runs the order list hooks against a faked `apiClient.get` and checks what they show and what
 * they ask for. One QueryClient serves all tests and is handed to attachQueryClient too, so
 * helpers called outside React change the cache that the hooks read. The first test swaps a plain
 * array of rows; the others keep a small server in `books`, filled by `sell`, read by `answer` and
 * logged in `asked`. They change `books` without telling the app, then refetch or let fake time
 * pass.
 */
import { notifyManager, QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { act, renderHook, waitFor } from '@testing-library/react-native';
import type { PropsWithChildren } from 'react';
import { attachQueryClient } from '@/server/cache/queryClientSingleton';
import { apiClient } from '@/server/http';
import { clearCachedUser, setCachedUserJson } from '@/server/session/cachedUser';
import { isOrdersTabData, patchCachedOrder, putCachedOrder } from './cachedOrders';
import { orderKeys } from './keys';
import { doubtOlderOrders } from './olderUnpaid';
import type { PosOrder } from './types';
import { useOrders, useOrdersTabBundle } from './useOrderLists';

// The library tells its observers of new data outside React's own calls; wrapped in act, the
// resulting renders are done before a test reads `result`.
notifyManager.setNotifyFunction((notify) => act(notify));

const client = new QueryClient({ defaultOptions: { queries: { gcTime: Number.POSITIVE_INFINITY } } });
const Cache = ({ children }: PropsWithChildren) => (
  <QueryClientProvider client={client}>{children}</QueryClientProvider>
);
afterAll(() => client.clear());
afterEach(() => jest.useRealTimers());

test('a list fetched anew keeps its rows, and the tables follow guests’ orders only', async () => {
  attachQueryClient(client);
  let rows: PosOrder[] = [];
  // The JSON round trip makes new objects for each reply, so a row that is still the same object
  // afterwards was kept by the hook's sharing, not by this fake.
  const get = jest
    .spyOn(apiClient, 'get')
    .mockImplementation(async () => ({ data: { data: JSON.parse(JSON.stringify(rows)) } }));
  const staff = Array.from({ length: 200 }, (_, n) => ({
    _id: `s${n}`,
    orderType: 'counter',
    createdBy: 'u1',
  }));
  const guest: PosOrder = { _id: 'g1', customerTableQrOrder: true, status: 'pending' };
  client.setQueryData(['tables', 'default'], []);
  const tablesWait = () => client.getQueryState(['tables', 'default'])?.isInvalidated;

  const open = () => renderHook(() => useOrders({ view: 'list' }), { wrapper: Cache });
  const { result } = open();
  const fetchAnew = async (next: PosOrder[]) => {
    rows = next;
    await act(() => result.current.refetch());
    await waitFor(() => expect(result.current.data).toHaveLength(next.length));
  };
  // This empty list is needed first: keepTablesInStep compares nothing while no list is known.
  // From here on it compares the ids of guests' orders.
  await waitFor(() => expect(result.current.data).toEqual([]));
  expect(get.mock.calls[0]?.[1]?.params).toMatchObject({ view: 'list', hoursAgo: 168, limit: 200 });
  await fetchAnew(staff);
  expect(tablesWait()).toBe(false);

  const before = result.current.data;
  await fetchAnew([guest, ...staff]);
  // The guest's order moves each of the 200 rows one place down. Sharing by place would find
  // another order at every index and copy them all; sharing by id keeps the objects.
  expect(result.current.data?.slice(1).every((row, place) => row === before?.[place])).toBe(true);
  expect(tablesWait()).toBe(true);

  client.setQueryData(['tables', 'default'], []);
  const unchanged = result.current.data;
  await fetchAnew([guest, ...staff]);
  expect(result.current.data).toBe(unchanged);
  expect(tablesWait()).toBe(false);
  // Another screen with the same list brings no news.
  open();
  expect(tablesWait()).toBe(false);
});

describe('the orders tab on a busy evening', () => {
  // An hour back leaves room: the longest test sells 1503 orders, one a second, which takes about
  // 25 minutes and so stays in the past.
  const CREATED = Date.now() - 3_600_000;
  /** Counter orders, one each second, the newest first. */
  let books: PosOrder[];
  let asked: string[];
  // Passing fields replaces the default as a whole, so sell(1, {}) makes an order that is not
  // paid. Ids count up from o0, and the id returned is that of the newest order.
  const sell = (count: number, fields: PosOrder = { isPaid: true }) => {
    for (let n = 0; n < count; n += 1) {
      const createdAt = new Date(CREATED + books.length * 1000).toISOString();
      const order = { orderType: 'counter', createdBy: 'u', status: 'confirmed', ...fields, createdAt };
      books.unshift({ _id: `o${books.length}`, ...order });
    }
    return books[0]!._id!;
  };
  const answer = (path: string, params: Record<string, number> = {}) => {
    const id = path.split('/').at(-1);
    if (path.endsWith('/tab')) {
      const empty = { data: [], count: 0 };
      const today = books.filter(({ createdAt }) => Date.parse(createdAt!) > Date.now() - 24 * 3_600_000);
      // Only the newest 200 rows are sent while the count tells of all: of 901 orders the reply
      // holds o701 to o900, and o0 has to be found in another way.
      const counter = { data: today.slice(0, 200), count: today.length };
      return { counts: { total: today.length }, categories: { 'dine-in': empty, counter, qr: empty } };
    }
    const { page = 1, limit = 200 } = params;
    if (path.endsWith('/list')) return { data: books.slice((page - 1) * limit, page * limit) };
    return { data: books.find(({ _id }) => _id === id) };
  };
  const pass = (ms: number) => act(() => jest.advanceTimersByTimeAsync(ms));
  /** The line loses the next request for such a path. */
  let lost: RegExp | null;

  beforeEach(() => {
    lost = null;
    // A fetch has pauses of its own, for which nobody should have to pass the time.
    jest.useFakeTimers({ advanceTimers: true });
    client.clear();
    clearCachedUser();
    attachQueryClient(client);
    books = [];
    asked = [];
    jest.spyOn(apiClient, 'get').mockImplementation(async (path, config) => {
      asked.push(path);
      // The path is logged before the request fails, so a lost one counts in `asked` too. Clearing
      // `lost` lets the next try through.
      if (lost?.test(path)) {
        lost = null;
        throw new Error('Network Error');
      }
      return { data: JSON.parse(JSON.stringify(answer(path, config?.params as Record<string, number>))) };
    });
  });

  test('an unpaid order stays, whatever comes after it and whenever the app is started', async () => {
    const early = sell(1, {});
    sell(900);
    const { result } = renderHook(() => useOrdersTabBundle(), { wrapper: Cache });
    const shown = (id: string) => result.current.data?.orders.find(({ _id }) => _id === id);
    await pass(1_000);
    expect(shown(early)).toBeUndefined();
    await pass(20_000);
    expect(shown(early)).toBeDefined();

    const late = sell(1, {});
    await act(() => result.current.refetch());
    // After these 150 the order `late` is still among the newest 200; after 150 more it has 300
    // before it, and only the list already known can keep it.
    sell(150);
    await act(() => result.current.refetch());
    sell(150);
    asked = [];
    await act(() => result.current.refetch());
    await pass(20_000);
    expect([shown(late), shown(early)]).toEqual([
      expect.objectContaining({ _id: late }),
      expect.objectContaining({ _id: early }),
    ]);
    expect(asked).toEqual(['/orders/list/tab']);

    // During a gap one is paid elsewhere, and one is made and left behind.
    Object.assign(books.find(({ _id }) => _id === late)!, { isPaid: true });
    const missed = sell(1, {});
    sell(300);
    doubtOlderOrders();
    await act(() => result.current.refetch());
    putCachedOrder({ _id: 'told', createdAt: new Date().toISOString() });
    await pass(5_000);
    expect([shown(late)?.isPaid, shown(early)?.isPaid, shown(missed)?._id]).toEqual([
      true,
      undefined,
      missed,
    ]);
    expect(asked.filter((path) => path.endsWith('/list'))).toHaveLength(1);
  });

  test('a start reads what has come since the last one, and the orders that waited then', async () => {
    setCachedUserJson(JSON.stringify({ _id: 'u', restaurantId: 'r' }));
    const [old, over] = [sell(1, {}), sell(1, {})];
    sell(900);
    const open = () => renderHook(() => useOrdersTabBundle(), { wrapper: Cache });
    const first = open();
    await pass(20_000);
    // The query function passes its list to keepForNextStart, so this second run can hand over
    // what the search has found since the first.
    await act(() => first.result.current.refetch());
    first.unmount();
    // An empty cache makes the next fetch a first one, as after a new start of the app, and
    // recallOlderOrders is called.
    client.clear();

    Object.assign(books.find(({ _id }) => _id === over)!, { isPaid: true });
    const missed = sell(1, {});
    sell(300);
    asked = [];
    const { result } = open();
    await pass(20_000);
    const ids = result.current.data?.orders.map(({ _id }) => _id);
    expect(ids).toEqual(expect.arrayContaining([missed, old]));
    expect(ids).not.toContain(over);
    // Each order that waited is read by its own id, the newer first; one request for the list then
    // brings `missed`, which 300 newer orders keep out of the tab's reply.
    expect(asked).toEqual(['/orders/list/tab', `/orders/${over}`, `/orders/${old}`, '/orders/list']);
  });

  test('what nobody has paid for two days is still there, until it is paid', async () => {
    const old = sell(1, {});
    sell(1);
    // Both are now about 49 hours old, so the tab's 24 hours hold neither of them and what shows
    // comes from the search alone.
    for (const order of books) order.createdAt = new Date(CREATED - 48 * 3_600_000).toISOString();
    const { result } = renderHook(() => useOrdersTabBundle(), { wrapper: Cache });
    const shown = () => result.current.data?.orders.map(({ _id }) => _id);
    await pass(5_000);
    expect(shown()).toEqual([old]);
    sell(1);
    await act(() => result.current.refetch());
    await pass(10);
    expect(shown()).toEqual(['o2', old]);
    // Only the cache learns of the payment; `books` keeps the order unpaid. The next fetch must
    // drop it because of the known row.
    putCachedOrder({ ...books.find(({ _id }) => _id === old), isPaid: true });
    await act(() => result.current.refetch());
    await pass(10);
    expect(shown()).toEqual(['o2']);
    expect(asked.filter((path) => path.endsWith('/list'))).toHaveLength(1);
  });

  test('what is paid at the end of the month is read again after a gap, but not after each', async () => {
    const owed = sell(1, {});
    books[0]!.createdAt = new Date(CREATED - 10 * 24 * 3_600_000).toISOString();
    const { result } = renderHook(() => useOrdersTabBundle(), { wrapper: Cache });
    // These 67 minutes put more than an hour between the finding of the order and the first gap;
    // the second gap follows seconds later, when the order has just been read.
    await pass(4_000_000);
    const gap = async () => {
      asked = [];
      doubtOlderOrders();
      await act(() => result.current.refetch());
      await pass(5_000);
      return asked.includes(`/orders/${owed}`);
    };
    expect([await gap(), await gap()]).toEqual([true, false]);
    asked = [];
    await pass(3_600_000);
    expect(asked.filter((path) => path === `/orders/${owed}`)).toHaveLength(1);
  });

  test('a lost request keeps no unpaid order from the till', async () => {
    const early = sell(1, {});
    sell(900);
    // The pattern ends at `list`, so the request for `/orders/list/tab` goes through and only the
    // search for older orders fails.
    lost = /list$/;
    const { result } = renderHook(() => useOrdersTabBundle(), { wrapper: Cache });
    const shown = () => result.current.data?.orders.find(({ _id }) => _id === early);
    await pass(40_000);
    expect(shown()).toBeUndefined();
    await pass(20_000);
    expect(shown()).toBeDefined();

    // It is paid elsewhere, and no event tells of it.
    Object.assign(books.find(({ _id }) => _id === early)!, { isPaid: true });
    doubtOlderOrders();
    lost = new RegExp(`${early}$`);
    asked = [];
    await act(() => result.current.refetch());
    await pass(50_000);
    expect(shown()?.isPaid).toBe(true);
    expect(asked.filter((path) => path.endsWith(early))).toHaveLength(2);
  });

  test('screens read the cached rows themselves, also after many events', async () => {
    sell(50);
    const { result } = renderHook(() => useOrdersTabBundle(), { wrapper: Cache });
    await pass(1_000);
    for (let n = 0; n < 5; n += 1) {
      await act(async () => void patchCachedOrder('o1', (order) => ({ ...order, totalAmount: n })));
      await pass(10);
    }
    const cached = client.getQueryData(orderKeys.tab(24));
    // Compared by identity, since a copy with equal rows would pass any deeper comparison.
    expect(isOrdersTabData(cached) && cached.allOrders === result.current.data?.orders).toBe(true);
  });
});
