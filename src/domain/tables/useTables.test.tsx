/*
 * Runs the hooks that read, merge and count tables against a faked `apiClient.get`, so that
 * paging, retries, pauses and the sharing of rows work as they do on a screen. Typically a test
 * sets `answer`, mounts a hook, moves the fake clock with `pass`, and then looks at what the hook
 * returns and at `askedAtMs`, the moments of the requests. Cache, socket and stores are shared
 * between the tests: the cache is cleared before and after each, and a test that connects the
 * socket disconnects it at its end.
 */
import { notifyManager, QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { act, renderHook } from '@testing-library/react-native';
import type { PropsWithChildren } from 'react';
import { attachQueryClient } from '@/server/cache/queryClientSingleton';
import { apiClient } from '@/server/http';
import { getSocket, noteUntold } from '@/server/realtime/socket';
import { useAuthStore } from '@/server/session/authStore';
import { releaseOrder } from './dineIn/dineInRows';
import { useDineInStore } from './dineIn/dineInStore';
import { refreshTable } from './oneTable';
import type { TableRow } from './types';
import { useTableRows } from './useTableRows';
import { useShownTables, useTables } from './useTables';

// The cache tells its observers of changes outside any React update. Inside `act`, the state
// changes that follow are done before a test looks at the result.
notifyManager.setNotifyFunction((notify) => act(notify));

/**
 * The tables lists bring a gcTime of two minutes, which wins over this default.
 */
const client = new QueryClient({ defaultOptions: { queries: { gcTime: Number.POSITIVE_INFINITY } } });
const Cache = ({ children }: PropsWithChildren) => (
  <QueryClientProvider client={client}>{children}</QueryClientProvider>
);

/** What the server answers, and when it was asked. */
let answer: (page?: number) => { status: number; data: unknown };
/**
 * Milliseconds since the test began, one entry for each request, so a list of three pages adds
 * three.
 */
let askedAtMs: number[] = [];

/** In small steps: what a screen does about an answer, it does when the step is over. */
async function pass(ms: number): Promise<void> {
  // A span that is no multiple of 100 is rounded up: 250 takes three steps.
  for (let step = 0; step < ms; step += 100) await act(() => jest.advanceTimersByTimeAsync(100));
}

let nowMs = Date.now();

beforeEach(() => {
  // Later than any test before has played.
  nowMs += 3_600_000;
  // `countedLast` in useVerifiedCounts is a module variable that `client.clear()` doesn't touch.
  // An hour later its counts are older than the minute they hold for, so the next test starts
  // without them.
  jest.useFakeTimers({ now: nowMs });
  client.clear();
  askedAtMs = [];
  const startMs = Date.now();
  jest.spyOn(apiClient, 'get').mockImplementation(async (_path, config) => {
    askedAtMs.push(Date.now() - startMs);
    // Taken when the question is asked, not when the reply lands 100 ms later: changing `answer`
    // doesn't alter a reply on its way.
    const response = answer((config?.params as { page?: number })?.page);
    await new Promise((done) => setTimeout(done, 100));
    if (response.status >= 400) throw Object.assign(new Error('Refused'), { response });
    return response;
  });
});
afterEach(() => {
  jest.useRealTimers();
  client.clear();
});

test.each([
  // No right: asking again helps nobody.
  [403, 5],
  [401, 30],
])(
  'a list refused with %i is asked for less and less often, and the user reads of it',
  async (status, most) => {
    answer = () => ({ status, data: {} });
    const { result, unmount } = renderHook(() => useShownTables(), { wrapper: Cache });
    await pass(59_000);
    // With 403 the user is told after the first failed reading, with 401 only after the third, as
    // the session may still be renewed.
    expect(result.current.failure).toBeTruthy();
    // Retries count too: a reading makes two requests with 403 and three with 401. After a 401 the
    // pause between readings doubles from 600 ms, so about seven readings, some 21 requests, fit
    // into 59 seconds.
    expect(askedAtMs.length).toBeLessThan(most);
    unmount();
  },
);

test('a list that comes back is shown, and its rows stay the same while nothing changes', async () => {
  answer = () => ({ status: 200, data: { data: [{ _id: 't1' }, { _id: 't2', activeOrderCount: 1 }] } });
  const { result, unmount } = renderHook(() => useShownTables(), { wrapper: Cache });
  await pass(1_000);
  const before = result.current.data;
  expect(before).toMatchObject([{ _id: 't1' }, { _id: 't2' }]);
  answer = () => ({ status: 200, data: { data: [{ _id: 't1' }, { _id: 't2', activeOrderCount: 2 }] } });
  await pass(61_000);
  expect(result.current.data[1]).toMatchObject({ activeOrderCount: 2 });
  // Compared by identity: `readTable` builds new objects at each reading, so this holds only
  // because unchanged rows are replaced by the earlier ones.
  expect(result.current.data[0]).toBe(before[0]);
  unmount();
});

test('tables opened again within a minute are read only if something may have been missed', async () => {
  const socket = Object.assign(getSocket(), { connected: true });
  const rows = () => ({ status: 200, data: { data: [{ _id: 't1' }] } });
  const openFor = async (ms: number) => {
    askedAtMs = [];
    const { unmount } = renderHook(() => useShownTables(), { wrapper: Cache });
    await pass(ms);
    unmount();
    return askedAtMs.length;
  };
  // What happens before an opening that has to cost one request. The first entry needs the empty
  // cache, so it must stay first. Without a mounted screen, invalidating only marks the list as
  // out of date.
  const miss: [string, () => void][] = [
    ['the first time', () => undefined],
    ['after a gap', noteUntold],
    ['without the line', () => Object.assign(socket, { connected: false })],
    ['after a question that failed', () => void client.invalidateQueries({ queryKey: ['tables'] })],
    ['after a minute', () => jest.advanceTimersByTime(61_000)],
  ];
  // `act` is the entry's function here and hides the testing library's one; `pass` still uses the
  // latter.
  for (const [when, act] of miss) {
    answer = rows;
    act();
    // The label is compared along with the number so that a failure names its case.
    expect([when, await openFor(1_000)]).toEqual([when, 1]);
    Object.assign(socket, { connected: true });
    expect([`soon ${when}`, await openFor(1_000)]).toEqual([`soon ${when}`, 0]);
  }
  // The minute counts from the last reading, not from the opening.
  expect(await openFor(59_000)).toBe(1);

  // A refused reading leaves `dataUpdatedAt` as it was, before the gap. So the next opening has to
  // read again, though the last good list is less than a minute old.
  noteUntold();
  answer = () => ({ status: 403, data: {} });
  await openFor(5_000);
  answer = rows;
  expect(await openFor(1_000)).toBe(1);
  Object.assign(socket, { connected: false });
});

test('tables are read to their end, also of a server that knows no pages', async () => {
  const all = Array.from({ length: 230 }, (_, place): TableRow => ({ _id: `t${place}` }));
  // Pages of 100, 100 and 30 rows: the short third one ends the reading.
  answer = (page = 1) => ({ status: 200, data: { data: all.slice((page - 1) * 100, page * 100) } });
  const { result, unmount } = renderHook(() => useShownTables(), { wrapper: Cache });
  await pass(1_000);
  expect(result.current.data).toHaveLength(230);
  // Begun anew while it is on its first page, a reading doesn't go on to the others.
  askedAtMs = [];
  void client.invalidateQueries({ queryKey: ['tables'] });
  void client.invalidateQueries({ queryKey: ['tables'] });
  await pass(1_000);
  // The dropped reading has already asked for its first page and stops when that arrives; the one
  // that replaces it reads all three.
  expect([askedAtMs.length, result.current.data.length]).toEqual([1 + 3, 230]);
  // Whatever page is asked for, the same 100 rows come. A full page leads to a second request,
  // which brings no new id and ends the loop.
  answer = () => ({ status: 200, data: all.slice(0, 100) });
  await pass(61_000);
  expect(result.current.data).toHaveLength(100);
  unmount();
});

test('what happens at one table is asked of that table alone, and a slow list doesn’t undo it', async () => {
  // `refreshTable` is given only a table's id, so it depends on the client attached here.
  attachQueryClient(client);
  const paths: string[] = [];
  let openOrders: object[] = [{ _id: 'o1', status: 'confirmed', createdAt: '2027-01-01T10:00:00Z' }];
  let listMs = 100;
  jest.spyOn(apiClient, 'get').mockImplementation(async (path) => {
    paths.push(path);
    const isList = path === '/tables';
    // Built before the wait, so a slow list brings the orders as they were when it was asked for.
    const row = { _id: 't1', currentOrder: openOrders[0] ?? null, activeOrderCount: openOrders.length };
    const data = { data: isList ? [row, { _id: 't2' }] : openOrders };
    await new Promise((done) => setTimeout(done, isList ? listMs : 100));
    return { data };
  });
  const { result, unmount } = renderHook(() => useTables(), { wrapper: Cache });
  await pass(1_000);
  expect(result.current.data[0]).toMatchObject({ currentOrder: { _id: 'o1' }, activeOrderCount: 1 });

  // The list on its way still has the order that is paid now.
  listMs = 3_000;
  void client.invalidateQueries({ queryKey: ['tables'] });
  await pass(100);
  openOrders = [];
  paths.length = 0;
  refreshTable('t1');
  refreshTable('t1');
  // After the first second the table's own answer is in; during the next three the older list
  // lands. Its question has the lower number, so `withLaterAnswer` must keep the table empty.
  for (const ms of [1_000, 3_000]) {
    await pass(ms);
    expect(result.current.data[0]).toMatchObject({ currentOrder: null, activeOrderCount: 0 });
  }
  // Two refreshes of one table in a row share a single request.
  expect(paths).toEqual(['/orders/table/t1']);

  listMs = 100;
  // For 21 tables at once the whole list is read a single time instead.
  for (let n = 0; n <= 20; n += 1) refreshTable(`t${n}`);
  await pass(1_000);
  expect(paths.slice(1)).toEqual(['/tables']);
  unmount();
});

test('an order that was closed here isn’t counted, though the server still has it', async () => {
  useAuthStore.setState({ user: { _id: 'u1', restaurant: { settings: { qrOrderMode: 'SHARED_SEATING' } } } });
  answer = () => ({
    status: 200,
    data: { data: { openDineInOrderCount: 2, orders: [{ _id: 'stays' }, { _id: 'freed' }] } },
  });
  useDineInStore.setState((state) => releaseOrder(state, 'freed', Date.now()));
  const tables: TableRow[] = [{ _id: 't1', activeOrderCount: 1, currentOrder: { _id: 'stays' } }];
  const lists = { orders: [], guestOrders: [] };
  const { result, unmount } = renderHook(() => useTableRows(tables, lists), { wrapper: Cache });
  await pass(1_000);
  // The server was asked once, and its count of 2 became 1 without the released order.
  expect([askedAtMs.length, result.current.rows[0]?.activeOrderCount]).toEqual([1, 1]);
  unmount();
});

test('shared seating: tables are counted six at a time, once, and again only after something happened there', async () => {
  useAuthStore.setState({ user: { _id: 'u1', restaurant: { settings: { qrOrderMode: 'SHARED_SEATING' } } } });
  // The count decides, not the length of `orders`: the tables end up with 0 although two orders
  // are sent along.
  answer = () => ({ status: 200, data: { data: { openDineInOrderCount: 0, orders: [{}, {}] } } });
  const tables = Array.from(
    { length: 14 },
    (_, n): TableRow => ({ _id: `t${n}`, activeOrderCount: 1, currentOrder: { _id: `o${n}` } }),
  );
  const lists = { orders: [], guestOrders: [] };
  const { result, rerender, unmount } = renderHook((rows: TableRow[]) => useTableRows(rows, lists), {
    initialProps: tables,
  });
  // Until an answer is in, the tables list's own claim is shown.
  expect(result.current.rows[0]).toMatchObject({ activeOrderCount: 1 });
  await pass(1_000);
  // Fourteen tables make batches of 6, 6 and 2, each starting when the one before it is answered,
  // 100 ms later.
  expect(askedAtMs).toEqual([...Array(6).fill(0), ...Array(6).fill(100), ...Array(2).fill(200)]);
  expect(result.current.rows.every(({ activeOrderCount }) => activeOrderCount === 0)).toBe(true);

  const [first, ...others] = tables;
  const seated = { ...first, currentOrder: { _id: 'new', status: 'preparing' } };
  rerender([seated, ...others]);
  // A new current order changes the row's claim, so the count of 0 taken for `o0` no longer
  // applies and the list's 1 shows at once.
  expect(result.current.rows[0]).toMatchObject(seated);
  unmount();
  await pass(1_000);
  expect(askedAtMs).toHaveLength(15);

  // Opened again, as after each dish that is sent. The answer about the first came when nobody looked.
  Object.assign(getSocket(), { connected: true });
  const again = renderHook(() => useTableRows([seated, ...others], lists));
  await pass(1_000);
  // Only the first table is asked about again: its stored count belongs to the old claim. The
  // other 13 counts are taken over from the screen before.
  expect(askedAtMs).toHaveLength(16);
  expect(again.result.current.rows[1]).toMatchObject({ activeOrderCount: 0 });
  again.unmount();
  Object.assign(getSocket(), { connected: false });
});
