/*
 * The order and notification hooks run here against a fake socket and a fake server, under a fake
 * clock. `change` alters the server's books and returns the order as an event would bring it,
 * `tell` delivers an event, and `pass` lets time go by; a change that isn't told is one that the
 * device has missed. Tests then compare the shown rows with the books and count in `asked` how
 * often a path was requested. Modules and stores live on from test to test, so ids that were
 * announced once stay known, and whatever a test replaces in a store or on the socket it has to
 * put back.
 */
import {
  notifyManager,
  QueryClient,
  QueryClientProvider,
  QueryObserver,
  useQuery,
} from '@tanstack/react-query';
import { act, renderHook } from '@testing-library/react-native';
import type { PropsWithChildren } from 'react';
import { useBillingSearchStore } from '@/domain/billing/billingSearchStore';
import { usePosUiStore } from '@/domain/billing/posUiStore';
import { useBusinessDayStore } from '@/domain/businessDay/businessDayStore';
import { useOfflineStore } from '@/domain/checkout/offlineStore';
import { useNotificationPreferencesStore } from '@/domain/notifications/notificationPreferencesStore';
import { useNotificationStore } from '@/domain/notifications/notificationStore';
import { useToastStore } from '@/domain/notifications/toastStore';
import { useNotificationSocket } from '@/domain/notifications/useNotificationSocket';
import { orderMessagesQuery } from '@/domain/orders/orderChat';
import { orderMessagesKey, useOrderChatStore } from '@/domain/orders/orderChatStore';
import type { PosOrder } from '@/domain/orders/types';
import { useOrdersTabBundle } from '@/domain/orders/useOrderLists';
import { isAcceptedByItself } from '@/domain/tables/guestQrAcceptance';
import { hasLastQrAnnouncement } from '@/domain/voice/orderAnnouncements';
import { sandbox } from '@/platform/sandbox';
import { attachQueryClient } from '@/server/cache/queryClientSingleton';
import { apiClient } from '@/server/http';
import { useAuthStore } from '@/server/session/authStore';
import { installConnectivityAndRecovery } from '../connectivityRecovery';
import { useOrderSocket } from './useOrderSocket';

/** The library's client, where the test speaks for the server. */
const mockSocket = {
  connected: true,
  handlers: new Map<string, Set<(payload?: unknown) => void>>(),
  sent: [] as unknown[][],
  // Handlers are kept in a set for each event, so `off` removes just the one function, and other
  // hooks that listen to the same event go on hearing it.
  on(event: string, handler: () => void) {
    this.handlers.set(event, (this.handlers.get(event) ?? new Set()).add(handler));
  },
  off(event: string, handler: () => void) {
    this.handlers.get(event)?.delete(handler);
  },
  // Nothing answers what the app sends. It is written down, so that a test can see which rooms
  // were joined.
  emit(...message: unknown[]) {
    this.sent.push(message);
  },
  connect() {},
  disconnect() {
    return this;
  },
};
// Jest lifts this call above the imports. The factory may name `mockSocket` because of its prefix,
// and it reads it when `io` is called, by which time the object exists.
jest.mock('socket.io-client', () => ({ io: () => mockSocket }));
// Query results arrive from timers, outside React's own events. Wrapped in `act`, they are
// rendered before a test looks at the hook's result.
notifyManager.setNotifyFunction((notify) => act(notify));

/**
 * Without garbage collection, data that no component watches stays in the cache while a test lets
 * many minutes pass. Without retries, a failed request has failed at once.
 */
const client = new QueryClient({
  defaultOptions: { queries: { gcTime: Number.POSITIVE_INFINITY, retry: false } },
});
// Code outside React finds the cache through the singleton, so it has to be the same client that
// the provider hands to the hooks.
attachQueryClient(client);
const Cache = ({ children }: PropsWithChildren) => (
  <QueryClientProvider client={client}>{children}</QueryClientProvider>
);

/** What the server has, and how long it takes to say so. */
let books: Map<string, PosOrder>;
let inbox: object[];
let chats: Map<string, object[]>;
let settings: Record<string, boolean>;
let day: { _id: string; businessDate: string } | null;
let latencyMs: number;
let asked: string[];
/** How many orders the list has room for. */
let room: number;

/**
 * Any path that isn't named here gets the answer of the orders list. A single order can therefore
 * be read only if its id begins with `old`, which is why some tests choose such ids.
 */
const answer = (path: string): object => {
  if (path === '/notifications') return { success: true, data: [...inbox], unreadCount: inbox.length };
  if (path === '/restaurant') return { data: { _id: 'r1', settings } };
  if (path === '/business-day/current') {
    return {
      status: day ? 'open' : 'closed',
      data: day,
      dayTotals: { totalOrders: books.size },
      businessDayEnabled: true,
    };
  }
  if (path === '/orders/summary') return { data: { totalOrders: books.size } };
  // This has to stand before the next check: the chat of `old1` also has a path that begins with
  // `/orders/old`.
  if (path.endsWith('/messages')) return { data: chats.get(path.split('/')[2]!) ?? [] };
  if (path.startsWith('/orders/old')) return { data: books.get(path.split('/')[2]!) };
  // The newest come first, and `room` cuts off the oldest, while the count still tells of all.
  // With 21 orders in the books and room for 5, the list has the last five that were added and
  // says 21. An order that changes keeps its place in the map.
  const orders = [...books.values()].reverse().slice(0, room);
  const empty = { data: [], count: 0 };
  const counter = { data: orders, count: books.size };
  return { counts: { total: books.size }, categories: { 'dine-in': empty, counter, qr: empty } };
};

/**
 * The async variant also lets promises settle between timers, so a chain of request, answer and
 * next request can run within one call.
 */
const pass = (ms: number) => act(() => jest.advanceTimersByTimeAsync(ms));
const tell = (event: string, payload?: unknown) =>
  act(() => {
    for (const handle of mockSocket.handlers.get(event) ?? []) handle(payload);
  });
const askedFor = (path: string) => asked.filter((one) => one === path).length;
const ORDERS = '/orders/list/tab';

/**
 * A clock of its own, moved on by one millisecond for each change: two changes at the same moment
 * of the fake clock would otherwise have equal times, and nobody could tell which copy is newer.
 */
let clockMs = Date.now();

/** The server has changed an order. Returns what it tells the devices. */
function change(_id: string, fields: PosOrder): PosOrder {
  clockMs += 1;
  // Later spreads win: the defaults, then what the books have, then the new fields. A test about a
  // guest passes `createdBy: null`, since the default names a user. A new object is made each
  // time, so copies that were told earlier keep their old state.
  const order = { orderType: 'counter', createdBy: 'u', ...books.get(_id), ...fields, _id };
  order.updatedAt = new Date(clockMs).toISOString();
  order.createdAt ??= order.updatedAt;
  books.set(_id, order);
  return order;
}

/**
 * Three seconds are enough for the first readings at the usual delay, but end before the first
 * look at the day's figures.
 */
async function start() {
  const view = renderHook(
    () => {
      useOrderSocket();
      useNotificationSocket();
      return useOrdersTabBundle().data?.orders.map(({ _id, status }) => `${_id} ${status}`);
    },
    { wrapper: Cache },
  );
  await pass(3_000);
  return view;
}

/**
 * The list of requests is emptied, so that a test counts from here on and the readings of the
 * start are left out.
 */
async function open() {
  const view = await start();
  asked = [];
  return view;
}
/**
 * Reversed like the server's list, so that a test can compare the order of the rows as well as
 * what they say.
 */
const inBooks = () => [...books.values()].map(({ _id, status }) => `${_id} ${status}`).reverse();

// The fake clock comes before everything that might set a timer. Twenty confirmed orders, `old0`
// to `old19`, are in the books at the start of each test, and tests count on that number.
beforeEach(() => {
  jest.useFakeTimers();
  sandbox.reset();
  books = new Map();
  inbox = [];
  chats = new Map();
  day = { _id: 'd1', businessDate: '2026-03-05' };
  latencyMs = 50;
  asked = [];
  room = 200;
  mockSocket.sent = [];
  for (let n = 0; n < 20; n += 1) change(`old${n}`, { status: 'confirmed' });
  // Speech is off unless a test turns it on, so that it doesn't mix with the calls that other
  // tests count.
  useNotificationPreferencesStore.getState().setVoiceLanguage('off');
  useAuthStore.setState({ isAuthenticated: true, user: { _id: 'u1', role: 'owner', restaurantId: 'r1' } });
  jest.spyOn(apiClient, 'get').mockImplementation(async (path) => {
    asked.push(path);
    // The answer is fixed when the request arrives and delivered after the delay. A change made
    // meanwhile is missing from it, and the tests of late lists rest on that. The round trip
    // through JSON also keeps the app from sharing objects with the books.
    const data = JSON.parse(JSON.stringify(answer(path)));
    await new Promise((resolve) => setTimeout(resolve, latencyMs));
    return { data };
  });
});
// Signing out comes first, while the cache and the fake clock still stand, so that the hooks can
// end their work before both are taken away.
afterEach(() => {
  act(() => useAuthStore.setState({ isAuthenticated: false, user: null }));
  client.clear();
  jest.useRealTimers();
});

// The first reading is done before the connection, so `missed` isn't in it. Five seconds after
// connecting there has still been one request; the second falls into the next six seconds and
// brings the order. Coming back to the foreground makes the third.
test('a start asks for the orders once, and once more for what happened before events came', async () => {
  const stop = installConnectivityAndRecovery();
  mockSocket.connected = false;
  const { result } = await start();
  change('missed', { status: 'pending' });
  mockSocket.connected = true;
  tell('connect');
  await pass(5_000);
  expect(askedFor(ORDERS)).toBe(1);
  await pass(6_000);
  expect(result.current).toEqual(inBooks());
  expect(askedFor(ORDERS)).toBe(2);
  change('while away', { status: 'pending' });
  sandbox.set('appState.current', 'active');
  await pass(1_000);
  expect(result.current).toEqual(inBooks());
  expect(askedFor(ORDERS)).toBe(3);
  stop();
});

test('after a time without network, whatever is on the screen is read anew', async () => {
  await open();
  const stop = installConnectivityAndRecovery();
  const read = jest.fn(async () => 'customers');
  // A query that has nothing to do with orders. Its data counts as fresh for 30 seconds and the
  // test takes about nine, so the second reading can't come from age.
  const onScreen = new QueryObserver(client, { queryKey: ['crm', 'list'], queryFn: read, staleTime: 30_000 });
  const leave = onScreen.subscribe(() => undefined);
  await pass(3_000);
  expect(read).toHaveBeenCalledTimes(1);
  sandbox.set('network.state', { isConnected: false, isInternetReachable: false });
  await pass(3_000);
  sandbox.set('network.state', { isConnected: true, isInternetReachable: true });
  await pass(3_000);
  expect(read).toHaveBeenCalledTimes(2);
  leave();
  stop();
});

// Here the connection comes eight seconds after the start, not three as in the first test, and the
// lists are read within a second instead of later.
test('a server that was away at the start is asked as soon as it is there', async () => {
  mockSocket.connected = false;
  const { result } = await start();
  await pass(5_000);
  change('missed', { status: 'pending' });
  mockSocket.connected = true;
  tell('connect');
  await pass(1_000);
  expect(result.current).toEqual(inBooks());
});

// The store's method is replaced, so the test sees just whether and when it is called: not in the
// quiet seconds after the start, but once upon a connection.
test('what waits on the device goes out as soon as the server is back', async () => {
  const syncOrders = jest.fn(async () => 0);
  useOfflineStore.setState({ syncOrders });
  await open();
  await pass(5_000);
  expect(syncOrders).not.toHaveBeenCalled();
  tell('connect');
  await pass(1_000);
  expect(syncOrders).toHaveBeenCalledTimes(1);
});

// Sixty events, twenty of them doubled and the first one repeated at the end, make 81. The
// repeated one says `pending` where the books say `preparing`, so an older copy that won would
// show.
test('a burst is shown at once and fetched once, however its events come', async () => {
  const { result } = await open();
  const told: [string, PosOrder][] = [];
  for (let n = 0; n < 30; n += 1) {
    told.push(['orderCreated', change(`new${n}`, { status: 'pending' })]);
    told.push(['orderUpdated', change(`new${n}`, { status: 'preparing' })]);
  }
  // Every third comes twice, and the first one once more when it is long out of date.
  for (const [place, [event, order]] of told.entries()) {
    tell(event, order);
    if (place % 3 === 0) tell(event, order);
  }
  tell(...told[0]!);
  await pass(60);
  // Sorted on both sides: before the list has been read, which orders are shown matters, but not
  // their places. The comparison a second later includes the places.
  expect([...result.current!].sort()).toEqual(inBooks().sort());
  await pass(1_000);
  expect(result.current).toEqual(inBooks());
  expect(askedFor(ORDERS)).toBe(1);
});

// An empty `items` makes these orders whole. Without that field, as in the burst above, an event
// is followed by a reading of the list. Ten quiet minutes also take in several looks at the day's
// figures, which must not cause a reading, as events had told of the changes.
test('orders that are told whole are shown, and no list is read for them', async () => {
  const { result } = await open();
  await pass(10_000);
  asked = [];
  for (let n = 0; n < 20; n += 1) {
    tell('orderCreated', change(`new${n}`, { status: 'pending', items: [] }));
    tell('orderUpdated', change(`old${n}`, { status: 'ready', items: [] }));
    await pass(100);
    expect([...result.current!].sort()).toEqual(inBooks().sort());
  }
  await pass(10 * 60_000);
  expect(askedFor(ORDERS)).toBe(0);
});

// The first 75 seconds put the reading of the start more than a minute back. Twenty sales in
// twenty seconds then cause one reading at once and a second when the minute is over, which has
// all 40 orders: 20 old, 20 new. Ten minutes without sales add none. `last` causes the third
// reading, and `first`, with the id of another day, the fourth, although a second has hardly
// passed.
test('the open day is read once a minute, with all that was sold; another day, as soon as an order tells of it', async () => {
  await open();
  await pass(75_000);
  const DAY = '/business-day/current';
  const sell = (id: string) =>
    tell(
      'orderCreated',
      change(id, {
        status: 'confirmed',
        items: [],
        businessDayId: day!._id,
        businessDate: day!.businessDate,
      }),
    );
  asked = [];
  for (let n = 0; n < 20; n += 1) {
    sell(`new${n}`);
    await pass(1_000);
  }
  expect(askedFor(DAY)).toBe(1);
  await pass(45_000);
  expect(askedFor(DAY)).toBe(2);
  expect(useBusinessDayStore.getState().dayTotals).toEqual({ totalOrders: 40 });
  await pass(10 * 60_000);
  expect(askedFor(DAY)).toBe(2);

  sell('last');
  await pass(1_000);
  day = { _id: 'd2', businessDate: '2026-03-06' };
  sell('first');
  await pass(1_000);
  expect(useBusinessDayStore.getState().businessDate).toBe('2026-03-06');
  expect(askedFor(DAY)).toBe(4);
});

// While no day is open, each such event may be the sign of a new one. Once a day is known, the
// next is looked for after midnight.
test('an event that doesn’t name its order tells of a day that it may have opened, and of the next one after midnight', async () => {
  await open();
  const hear = async () => {
    tell('orderUpdated');
    await pass(1_000);
    return useBusinessDayStore.getState().businessDate;
  };
  day = null;
  await pass(60_000);
  expect(await hear()).toBeNull();
  day = { _id: 'd2', businessDate: '2026-03-06' };
  expect(await hear()).toBe('2026-03-06');

  // Setting the time moves the clock without running timers. The day is read at 23:59:30; the
  // event about a second later still finds the old day, and the one after another 30 seconds falls
  // behind midnight and finds the new one.
  jest.setSystemTime(new Date().setHours(23, 59, 30));
  void useBusinessDayStore.getState().fetchCurrentDay({ ensure: false });
  await pass(1_000);
  day = { _id: 'd3', businessDate: '2026-03-07' };
  expect(await hear()).toBe('2026-03-06');
  await pass(30_000);
  expect(await hear()).toBe('2026-03-07');
});

// Each 130 seconds hold one comparison of the figures. The first finds a new total, but an event
// had come, so nothing is read. The second finds 22 instead of 21 with no event heard, and the
// list is read once.
test('a line that stands and brings nothing is found out by the day’s figures', async () => {
  const { result } = await open();
  await pass(15_000);
  change('heard', { status: 'pending', items: [] });
  tell('orderCreated', books.get('heard'));
  await pass(130_000);
  asked = [];
  change('unheard', { status: 'pending' });
  await pass(130_000);
  expect(result.current).toEqual(inBooks());
  expect(askedFor(ORDERS)).toBe(1);
});

// Two things are missed: a new order, which changes the total, and the payment of `old0`, which
// has no place among the five newest. The list alone would leave it unpaid on the screen; it has
// to be read by its own id.
test('then the unpaid orders that the list has no room for are read, too', async () => {
  const { result } = await open();
  await pass(15_000);
  room = 5;
  change('unheard', { status: 'pending' });
  change('old0', { status: 'completed', isPaid: true });
  await pass(130_000);
  expect(result.current).toContain('old0 completed');
});

test('whoever signs out while the figures are asked for has nothing more read', async () => {
  await open();
  await pass(15_000);
  change('unheard', { status: 'pending' });
  const figures = () => askedFor('/orders/summary');
  const before = figures();
  // Half-second steps stop soon after the request for figures, while the comparison or the wait
  // that follows it is still under way. Signing out at that point has to keep the lists from being
  // read.
  while (figures() === before) await pass(500);
  act(() => useAuthStore.setState({ isAuthenticated: false, user: null }));
  asked = [];
  await pass(10_000);
  expect(asked).toEqual([]);
});

test('where the first figures didn’t come, nobody knows what the next ones would have been: all is read', async () => {
  const { result } = await open();
  const get = jest.mocked(apiClient.get);
  // The implementation from `beforeEach` is kept, so that all other paths go on being answered and
  // the figures can come back later.
  const server = get.getMockImplementation()!;
  get.mockImplementation((path) =>
    path === '/orders/summary' ? Promise.reject(new Error('Network Error')) : server(path),
  );
  await pass(12_000);
  // From here the figures arrive again. There are no earlier ones to compare them with, and that
  // alone has to be enough for a reading.
  get.mockImplementation(server);
  change('unheard', { status: 'pending' });
  await pass(122_000);
  expect(result.current).toEqual(inBooks());
});

// No event and no connection follows the loss, so `later` can only come from a repeated reading;
// 46 seconds are long enough for one.
test('a line that is lost has the lists read at once, and again and again until there is another', async () => {
  const { result } = await open();
  await pass(15_000);
  mockSocket.connected = false;
  change('unheard', { status: 'pending' });
  tell('disconnect', 'ping timeout');
  await pass(1_000);
  expect(result.current).toEqual(inBooks());
  change('later', { status: 'pending' });
  await pass(46_000);
  expect(result.current).toEqual(inBooks());
  // The socket is shared by all tests and `beforeEach` doesn't connect it again, so this has to be
  // put back here.
  mockSocket.connected = true;
});

// The reading right after the connection is over when the order changes five seconds later. Since
// no event tells of it, a further reading within the next six seconds has to bring it.
test('after a connection the server may let the device into its room late: all is read once more', async () => {
  const { result } = await open();
  await pass(15_000);
  tell('connect');
  await pass(5_000);
  change('not told yet', { status: 'pending' });
  await pass(6_000);
  expect(result.current).toEqual(inBooks());
});

// The start's request is answered after nine seconds with the books as they were at its beginning.
// The order is added after seven. At the check, ten seconds in, that old answer would have arrived
// too and must not have replaced the newer one.
test('a first reading that is older than a gap is followed by a second one', async () => {
  latencyMs = 9_000;
  const { result } = await start();
  await pass(4_000);
  change('missed', { status: 'pending' });
  latencyMs = 50;
  tell('connect');
  await pass(3_000);
  expect(result.current).toEqual(inBooks());
});

// The list is on its way for two seconds and was fixed before both events. When it arrives it
// lacks `new` and has the old status of `old1`; what the events told has to be laid over it,
// without another request.
test('an order that was told whole outlives a list for which the server was asked before', async () => {
  const { result } = await open();
  latencyMs = 2_000;
  void client.invalidateQueries({ queryKey: ['orders'] });
  await pass(100);
  tell('orderCreated', change('new', { status: 'pending', items: [] }));
  tell('orderUpdated', change('old1', { status: 'ready', items: [] }));
  await pass(3_000);
  expect([...result.current!].sort()).toEqual(inBooks().sort());
  expect(askedFor(ORDERS)).toBe(1);
});

// The opposite of the test before: this list was asked for after the event, so it is the one to
// believe, and the told order must not be put back into it.
test('an order that a later list lacks stays out of it, though it was told a moment before', async () => {
  const { result } = await open();
  tell('orderCreated', change('new', { status: 'pending', items: [] }));
  await pass(1_000);
  expect(result.current).toEqual(inBooks());
  books.delete('new');
  void client.invalidateQueries({ queryKey: ['orders'] });
  await pass(1_000);
  expect(result.current).toEqual(inBooks());
});

// The device hears of the cancellation of an order that it doesn't know, and then gets the older
// copy. Taking the last event as the truth would show it as pending.
test('an order of which only the end and then the beginning is told is right a moment later', async () => {
  const { result } = await open();
  const created = change('new', { status: 'pending' });
  tell('orderCancelled', change('new', { status: 'cancelled' }));
  tell('orderCreated', created);
  await pass(1_000);
  expect(result.current).toEqual(inBooks());
});

// This order comes without its items. The slow list was asked for before it and would arrive after
// two seconds, so the rows are compared twice: once when a fresh list has come, and again when the
// old one would have landed.
test('a list that was read before an event doesn’t stand', async () => {
  const { result } = await open();
  latencyMs = 2_000;
  void client.invalidateQueries({ queryKey: ['orders'] });
  await pass(100);
  tell('orderCreated', change('new', { status: 'pending' }));
  latencyMs = 50;
  await pass(1_000);
  expect(result.current).toEqual(inBooks());
  await pass(3_000);
  expect(result.current).toEqual(inBooks());
});

// In each round the first request takes `lastMs`, later ones three seconds. Starting anew with
// each of the twelve events would mean that no list ever arrives; reading for each one would make
// twelve requests. The 60-second case stands for an answer that doesn't come within the round.
test('on a slow line a list arrives though news come faster, one at a time, and also after one that is lost', async () => {
  const { result } = await open();
  for (const [lastMs, mostAsked] of [
    [3_000, 4],
    [60_000, 5],
  ] as const) {
    asked = [];
    latencyMs = lastMs;
    change(`told by no event ${lastMs}`, { status: 'pending' });
    for (let second = 0; second < 12; second += 1) {
      tell('orderUpdated');
      await pass(1_000);
      latencyMs = 3_000;
    }
    expect(result.current).toEqual(inBooks());
    expect(askedFor(ORDERS)).toBeLessThanOrEqual(mostAsked);
  }
});

// The reading that somebody else starts right after the event already has what the event was
// about, so it counts for it. The second event comes after that reading and needs one of its own.
test('what somebody has fetched since the event is not fetched again', async () => {
  await open();
  tell('orderUpdated');
  void client.invalidateQueries({ queryKey: ['orders'] });
  await pass(1_000);
  expect(askedFor(ORDERS)).toBe(1);
  tell('orderCancelled');
  await pass(1_000);
  expect(askedFor(ORDERS)).toBe(2);
});

test('a new connection joins the rooms and makes up for what was missed', async () => {
  const { result } = await open();
  tell('disconnect');
  change('missed', { status: 'pending' });
  inbox = [{ _id: 'n1', title: 'Missed' }];
  // The rooms were joined at the start already; emptying the list leaves just what the new
  // connection sends.
  mockSocket.sent = [];
  tell('connect');
  expect(mockSocket.sent).toEqual([
    ['joinRestaurant', 'r1'],
    ['joinUser', 'u1'],
  ]);
  await pass(1_000);
  expect(result.current).toEqual(inBooks());
  expect(useNotificationStore.getState().unreadCount).toBe(1);
});

// Each wait is told by three events and has to vibrate once. Vibrations are counted from the
// platform's recorded calls, and the pending count is looked at separately, since it goes down
// when staff accept.
test('a guest who waits alerts once, and once more for each addition', async () => {
  await open();
  const alerts = () => sandbox.calls.filter(({ name }) => name === 'haptics.vibrate').length;
  const guest = { orderType: 'dine-in', customerTableQrOrder: true, createdBy: null, customerName: 'Meera' };
  const waits = async (fields: PosOrder) => {
    const order = change('guest', { ...guest, ...fields });
    for (const event of [
      'orderCreated',
      'guestTableQrAwaitingAcceptance',
      'guestTableQrAwaitingAcceptance',
    ]) {
      tell(event, order);
    }
    await pass(60);
  };
  await waits({ status: 'pending', version: 1 });
  expect(alerts()).toBe(1);
  expect(useToastStore.getState().queue[0]).toMatchObject({ title: 'New QR order', count: 1 });
  expect(usePosUiStore.getState().guestQrPendingCount).toBe(1);
  tell('orderUpdated', change('guest', { status: 'confirmed', version: 1 }));
  await pass(60);
  expect(usePosUiStore.getState().guestQrPendingCount).toBe(0);
  const addition = { kind: 'addon', version: 2, pendingAccept: true };
  await waits({ guestQrAddOnPending: true, version: 2, qrOrderSegments: [addition] });
  expect(alerts()).toBe(2);
  expect(usePosUiStore.getState().guestQrPendingCount).toBe(1);
  // A waiter adds a dish meanwhile; then the guest another one.
  await waits({ version: 3 });
  expect(alerts()).toBe(2);
  // The newest waiting part decides whether it is a new call. Before, it was version 2, and it
  // stayed so when a waiter raised the order's own version to 3. Now the highest of 2 and 4 is 4,
  // which hasn't been announced.
  await waits({ version: 4, qrOrderSegments: [addition, { ...addition, version: 4 }] });
  expect(alerts()).toBe(3);
  // The lists still have the order without the addition, and this server doesn't tell which is newer.
  const brief = { _id: 'old1', customerTableQrOrder: true, guestQrAddOnPending: true, customerName: 'Ravi' };
  tell('guestTableQrAwaitingAcceptance', brief);
  await pass(60);
  expect(useToastStore.getState().queue[0]?.subtitle).toContain('Ravi');
});

// `known` is the setting on the device at first, `isAutomatic` what the server says 3.5 seconds
// later. If the device doesn't think the order is accepted by itself, staff are told after one
// second. If it does, it waits for the server: in the third case that answer is no, so the card
// appears at 3.5 seconds.
test.each<[who: string, known: boolean | undefined, isAutomatic: boolean, told: string[]]>([
  ['staff accept orders', false, false, ['Meera after 1 s']],
  ['the device doesn’t know who accepts orders', undefined, false, ['Meera after 1 s']],
  ['staff accept orders since a moment ago', true, false, ['Meera after 3.5 s']],
  ['nobody has to accept orders', true, true, []],
])('a slow line holds back no guest who waits: %s', async (who, known, isAutomatic, told) => {
  const userWith = (autoAcceptTableQrOrders: boolean | undefined) => {
    const restaurant = { _id: 'r1', settings: { autoAcceptTableQrOrders } };
    return { _id: 'u1', role: 'owner', restaurantId: 'r1', restaurant };
  };
  act(() => useAuthStore.setState({ user: userWith(known) }));
  await open();
  const { refreshUser } = useAuthStore.getState();
  const renewed = async () => {
    await new Promise((resolve) => setTimeout(resolve, 3_500));
    useAuthStore.setState({ user: userWith(isAutomatic) });
  };
  act(() => useAuthStore.setState({ refreshUser: renewed }));
  const put = jest.spyOn(apiClient, 'put').mockResolvedValue({ data: {} });
  const sit = (name: string) => {
    // A toast that says the same as the last one isn't shown anew.
    const customerName = `${name}, ${who}`;
    const guest = { orderType: 'dine-in', customerTableQrOrder: true, createdBy: null, customerName };
    // The name serves as the id too and includes the case, so that an order announced in one case
    // is not taken for known in the next.
    tell('guestTableQrAwaitingAcceptance', change(customerName, { ...guest, status: 'pending' }));
  };
  const startMs = Date.now();
  const seen: string[] = [];
  const stop = useToastStore.subscribe(({ queue: [toast] }) => {
    const seconds = (Date.now() - startMs) / 1_000;
    if (toast) seen.push(`${toast.subtitle?.split(',')[0]} after ${seconds} s`);
  });
  for (const name of ['Meera', 'Asha']) sit(name);
  await pass(500);
  // Asha's order is accepted before the first second is over, so no case expects a card for her.
  // It shows that the order is looked up again before staff are told.
  tell('orderUpdated', change(`Asha, ${who}`, { status: 'confirmed' }));
  await pass(8_000);
  stop();
  // The store outlives the test, so its own method is put back.
  useAuthStore.setState({ refreshUser });
  put.mockRestore();
  expect(seen).toEqual(told);
});

// Both requests to accept fail. For `old-fast` the books say confirmed by then, though no event
// has told this device. Staff must be called just for the other one.
test('where nobody has to be asked, staff are called to the guests whose orders the server refuses to accept', async () => {
  const guest = { orderType: 'dine-in', customerTableQrOrder: true, createdBy: null, status: 'pending' };
  const restaurant = { _id: 'r1', settings: { autoAcceptTableQrOrders: true } };
  act(() => useAuthStore.setState({ user: { _id: 'u1', role: 'owner', restaurantId: 'r1', restaurant } }));
  await open();
  const { refreshUser } = useAuthStore.getState();
  act(() => useAuthStore.setState({ refreshUser: async () => undefined }));
  const put = jest.spyOn(apiClient, 'put').mockImplementation(async (path) => {
    const id = path.split('/')[2]!;
    // Another device is faster, and its event late.
    if (id === 'old-fast') change(id, { status: 'confirmed' });
    throw Object.assign(new Error(), { response: { status: 500, data: { message: 'Try again' } } });
  });
  // With ids that begin with `old`, the fake server can answer for a single order, so its true
  // state can be found out after the failure.
  const orders = ['old-fast', 'old-refused'].map((id) => change(id, { ...guest, customerName: id }));
  const seen: (string | undefined)[] = [];
  const stop = useToastStore.subscribe(({ queue: [toast] }) => seen.push(toast?.subtitle?.split(' · ')[0]));
  for (const order of orders) {
    tell('orderCreated', order);
    tell('guestTableQrAwaitingAcceptance', order);
  }
  await pass(1_000);
  stop();
  useAuthStore.setState({ refreshUser });
  put.mockRestore();
  expect(seen).toEqual(['old-refused']);
  // At the table staff find the buttons to accept or reject it.
  expect(orders.map(isAcceptedByItself)).toEqual([true, false]);
});

// Of two waiting orders in the first list, the one from three minutes ago stays silent and the one
// from this moment alerts. Its event arrives afterwards and must not alert again, because list and
// event share the same memory of calls.
test('staff are called to guests who have just ordered while no event came, and not to all who wait', async () => {
  const sit = (id: string, minutesAgo: number) => {
    const createdAt = new Date(Date.now() - minutesAgo * 60_000).toISOString();
    const guest = { orderType: 'dine-in', customerTableQrOrder: true, createdBy: null, customerName: 'Asha' };
    return change(id, { ...guest, createdAt, status: 'pending' });
  };
  const alerts = () => sandbox.calls.filter(({ name }) => name === 'haptics.vibrate').length;
  sit('long-ago', 3);
  const missed = sit('missed-a-moment-ago', 0);
  await start();
  expect(alerts()).toBe(1);
  tell('guestTableQrAwaitingAcceptance', missed);
  await pass(1_000);
  expect(alerts()).toBe(1);
});

// The limit lies between 29 and 31 minutes. Accepting changes the books, so an order that is
// already confirmed isn't a candidate at the next connection, and `accepted` would show any that
// is sent twice.
test('guests who ordered while the app was away are accepted where nobody has to be asked, but for those who came long ago', async () => {
  const accepted: string[] = [];
  const put = jest.spyOn(apiClient, 'put').mockImplementation(async (path) => {
    const id = path.split('/')[2]!;
    accepted.push(id);
    return { data: { data: change(id, { status: 'confirmed' }) } };
  });
  const sit = (id: string, minutesAgo: number) =>
    change(id, {
      ...{ orderType: 'dine-in', customerTableQrOrder: true, createdBy: null, status: 'pending' },
      createdAt: new Date(Date.now() - minutesAgo * 60_000).toISOString(),
    });
  settings = { autoAcceptTableQrOrders: true };
  const user = { _id: 'u1', role: 'owner', restaurant: { _id: 'r1', settings } };
  act(() => useAuthStore.setState({ user }));
  sit('late', 31);
  sit('update', 29);
  await start();
  expect(accepted).toEqual(['update']);

  await pass(20_000);
  tell('disconnect');
  sit('gap', 1);
  tell('connect');
  await pass(2_000);
  expect(accepted).toEqual(['update', 'gap']);

  // The owner has switched it off on another device.
  tell('disconnect');
  // Just the server's answer changes; the device still holds the user with the setting switched
  // on. It has to ask before it accepts, otherwise `asked` would be accepted as well.
  settings = { autoAcceptTableQrOrders: false };
  // Forgets the recorded vibrations, so that the one counted at the end belongs to `asked`.
  sandbox.reset();
  sit('asked', 1);
  tell('connect');
  await pass(2_000);
  expect(accepted).toEqual(['update', 'gap']);
  expect(sandbox.calls.filter(({ name }) => name === 'haptics.vibrate')).toHaveLength(1);
  put.mockRestore();
});

// The signed-in user has no such setting at first; it comes with the renewed user. The card must
// wait for that answer instead of going by what the device knew.
test('nobody is called to an order that the restaurant accepts by itself since a moment ago', async () => {
  await open();
  const { refreshUser } = useAuthStore.getState();
  const restaurant = { _id: 'r1', settings: { autoAcceptTableQrOrders: true } };
  const renewed = async () => useAuthStore.setState({ user: { _id: 'u1', role: 'owner', restaurant } });
  act(() => useAuthStore.setState({ refreshUser: renewed }));
  const put = jest.spyOn(apiClient, 'put').mockResolvedValue({ data: {} });
  const guest = { orderType: 'dine-in', customerTableQrOrder: true, createdBy: null, status: 'pending' };
  // Cards of earlier tests would still be in the queue, and the last line expects it to be empty.
  act(() => useToastStore.setState({ queue: [] }));
  tell('guestTableQrAwaitingAcceptance', change('guest', guest));
  await pass(60);
  useAuthStore.setState({ refreshUser });
  put.mockRestore();
  expect(useToastStore.getState().queue).toEqual([]);
});

test('a guest’s order that is accepted by itself is shown as events tell it, and no list is read for it', async () => {
  settings = { autoAcceptTableQrOrders: true };
  act(() =>
    useAuthStore.setState({ user: { _id: 'u1', role: 'owner', restaurant: { _id: 'r1', settings } } }),
  );
  const { result } = await open();
  // The event arrives before the answer to the request that caused it, as can happen on a real
  // line. Both bring the same order, and with its items it is whole, so neither is a reason to
  // read the list.
  const put = jest.spyOn(apiClient, 'put').mockImplementation(async (path) => {
    const order = change(path.split('/')[2]!, { status: 'confirmed' });
    tell('orderUpdated', order);
    return { data: { data: order } };
  });
  const guest = { orderType: 'dine-in', customerTableQrOrder: true, createdBy: null, items: [] };
  const order = change('guest', { ...guest, status: 'pending' });
  for (const event of ['orderCreated', 'guestTableQrAwaitingAcceptance']) tell(event, order);
  await pass(5_000);
  expect(result.current).toEqual(inBooks());
  expect(askedFor(ORDERS)).toBe(0);
  put.mockRestore();
});

// The three counts are vibrations, spoken calls and different cards. The first order makes each of
// them 1, the addition 2, the online order 3. The tickets in between, among them the one for what
// was taken back, must leave them as they are.
test('what a guest does is told once, whatever events follow; what he takes back calls nobody', async () => {
  useNotificationPreferencesStore.getState().setVoiceLanguage('en');
  await open();
  const told: string[] = [];
  // The store also reports changes within a card, so ids are collected and counted without
  // repetitions.
  const stop = useToastStore.subscribe(({ queue }) => void (queue[0] && told.push(queue[0].id)));
  // This device has no printer either, and says so.
  const isOfGuest = ({ args }: { args: unknown[] }) => !/print failed|300/.test(JSON.stringify(args));
  const callsOf = (name: string) =>
    sandbox.calls.filter((call) => call.name === name && isOfGuest(call)).length;
  const counts = () => [callsOf('haptics.vibrate'), callsOf('speech.speak'), new Set(told).size];
  const guest = { orderType: 'dine-in', customerTableQrOrder: true, createdBy: null, items: [] };
  const waits = async (fields: PosOrder) => {
    const order = change('meera', { ...guest, ...fields });
    for (const event of ['orderCreated', 'guestTableQrAwaitingAcceptance']) tell(event, order);
    await pass(1_000);
  };
  /** A colleague accepts it, or what was taken back goes to the kitchen. */
  const ticket = async (kotType: string, key: string) => {
    // The ticket was caused by another user than the one signed in here, so the device can't pass
    // over it as its own doing.
    const payload = { orderId: 'meera', kotType, dispatchKey: `qr-kot:meera:${key}`, actorUserId: 'u9' };
    for (const event of ['kotPrintRequested', 'qrKotJobReady']) tell(event, payload);
    if (kotType === 'ADD') tell('orderAddOn', payload);
    // Equal words within ten seconds count up on the card.
    await pass(11_000);
  };
  await waits({ status: 'pending', version: 1 });
  await ticket('NEW', 'NEW');
  expect(counts()).toEqual([1, 1, 1]);
  await waits({ status: 'confirmed', guestQrAddOnPending: true, version: 2 });
  await ticket('ADD', 'ADD:2');
  await ticket('CANCEL', 'CANCEL:3');
  expect(counts()).toEqual([2, 2, 2]);
  tell('globalQrOrderCreated', {
    order: change('ravi', { globalQrOrder: true, createdBy: null, status: 'confirmed' }),
  });
  tell('qrKotJobReady', { orderId: 'ravi', kotType: 'NEW', dispatchKey: 'qr-kot:ravi:NEW' });
  await pass(1_000);
  expect(counts()).toEqual([3, 3, 3]);
  stop();
});

// All three ways in which guests reach staff are tried: a table order, an online order and a
// request. Speech is on, so silence isn't due to the setting.
test('a cook hears nothing of guests who wait: what they order may never be cooked', async () => {
  const cook = { _id: 'u2', role: 'crew', staffRole: 'COOK', restaurantId: 'r1' };
  useAuthStore.setState({ isAuthenticated: true, user: cook });
  useNotificationPreferencesStore.getState().setVoiceLanguage('en');
  await open();
  const order = change('guest', { orderType: 'dine-in', customerTableQrOrder: true, status: 'pending' });
  for (const event of ['orderCreated', 'guestTableQrAwaitingAcceptance']) tell(event, order);
  tell('globalQrOrderCreated', change('online', { globalQrOrder: true, createdBy: null, status: 'pending' }));
  tell('customerOrderRequest', { request: { _id: 'r', type: 'cancel' }, order });
  await pass(1_000);
  expect(sandbox.calls.filter(({ name }) => /^(sound|speech|haptics)/.test(name))).toEqual([]);
});

// The last case holds five changes, of which four are told: `Fifth` is cut off. An item without
// name and number becomes `+1 item`, and a difference of −3 is told as three removed.
test.each([
  [{ type: 'cancel' }, 'Customer wants to cancel order'],
  [{ type: 'modify' }, 'Customer wants to modify order'],
  [
    {
      type: 'modify',
      addedItems: [{ name: 'Chai', requestedQuantity: 2 }, {}],
      removedItems: [{ name: 'Naan', delta: -3 }],
      quantityChanges: [{ name: 'Dosa', previousQuantity: 1, requestedQuantity: 4 }, { name: 'Fifth' }],
    },
    'Modify: +2 Chai · +1 item · −3 Naan · Dosa: 1→4',
  ],
])('a guest’s request %j', async (request, subtitle) => {
  await open();
  // The expected text doubles as the request's id. The memory of announced requests lives on
  // between cases, and a repeated id would bring no card.
  tell('customerOrderRequest', { request: { _id: subtitle, ...request }, order: books.get('old1') });
  expect(useToastStore.getState().queue[0]).toMatchObject({ title: 'Customer Request', subtitle });
});

// Both orders are for tables and differ in the flag `customerTableQrOrder`. Without it the card's
// action opens the table picker, with it the picker stays closed.
test.each([
  ['a waiter has made', 'T1', {}, true],
  ['he has made', 'T2', { customerTableQrOrder: true }, false],
])(
  'a guest’s request for the order that %s is reviewed where that order is',
  async (_who, name, flags, isAtTables) => {
    await open();
    usePosUiStore.getState().closeTablePicker();
    const order = change('old1', { orderType: 'dine-in', table: { name }, ...flags });
    tell('customerOrderRequest', { request: { _id: name, type: 'cancel' }, order });
    useToastStore.getState().queue[0]?.onAction?.();
    expect(usePosUiStore.getState().showTablePicker).toBe(isAtTables);
  },
);

// `m2` is told twice and must appear once, in the chat and in the count. `old2` has no loaded
// chat: its message is counted, but no list is made up for it, since one with a single message
// would pass for the whole chat.
test('a chat gets each message once, and only one that is loaded', async () => {
  await open();
  const message = { _id: 'm2', sender: 'customer', message: 'Less spicy' };
  client.setQueryData(orderMessagesKey('old1'), [{ _id: 'm1' }]);
  for (const orderId of ['old1', 'old1', 'old2']) {
    tell('orderMessage', { orderId, message: { ...message, _id: orderId === 'old2' ? 'm3' : 'm2' } });
  }
  expect(client.getQueryData(orderMessagesKey('old1'))).toEqual([
    { _id: 'm1' },
    expect.objectContaining(message),
  ]);
  expect(client.getQueryData(orderMessagesKey('old2'))).toBeUndefined();
  expect(useOrderChatStore.getState().unreadFromCustomer).toEqual({ old1: 1, old2: 1 });
});

// For `closed`, one message was heard and one missed, which makes two; the answer by staff doesn't
// count. The second connection brings the same messages again and must not raise the counts. The
// chat in focus gets its message and no count.
test('what guests wrote while the line was down is in the open chat, and counts in the others', async () => {
  const guest = { orderType: 'dine-in', customerTableQrOrder: true, createdBy: null, status: 'confirmed' };
  for (const id of ['open', 'closed', 'new']) change(id, guest);
  await open();
  const write = (orderId: string, _id: string, sender = 'customer') => {
    const message = { _id, sender, message: _id, createdAt: new Date().toISOString() };
    chats.set(orderId, [...(chats.get(orderId) ?? []), message]);
    return { orderId, message };
  };
  const chat = renderHook(() => useQuery(orderMessagesQuery('open')).data?.map(({ _id }) => _id), {
    wrapper: Cache,
  });
  // Watching the messages isn't enough to be the open chat; the focus is set on its own, and it
  // keeps `open` out of the unread counts.
  useOrderChatStore.getState().setFocusedOrderChatId('open');
  tell('orderMessage', write('closed', 'heard'));
  await pass(1_000);
  tell('disconnect');
  write('open', 'missed 1');
  write('closed', 'missed 2');
  write('closed', 'answer', 'staff');
  write('new', 'missed 3');
  await pass(30_000);
  for (let times = 0; times < 2; times += 1) {
    tell('connect');
    await pass(5_000);
  }
  expect(chat.result.current).toEqual(['missed 1']);
  expect(useOrderChatStore.getState().unreadFromCustomer).toEqual({ closed: 2, new: 1 });
});

// The inbox is on its way for half a second and was fixed before `n2` came, so its answer has to
// be merged with what arrived meanwhile, and not put in its place. `n2` comes twice and `n1` is in
// the inbox too; each may appear once.
test('a notification that comes while the inbox is being read stays, and nothing stays for the next user', async () => {
  inbox = [{ _id: 'n1', title: 'Old' }];
  await open();
  latencyMs = 500;
  tell('disconnect');
  tell('connect');
  await pass(100);
  for (const id of ['n2', 'n2', 'n1']) tell('newNotification', { id, title: 'Printer offline' });
  await pass(1_000);
  const ids = () => useNotificationStore.getState().notifications.map(({ _id }) => _id);
  expect(ids()).toEqual(['n2', 'n1']);

  usePosUiStore.getState().setGuestQrPendingCount(3);
  useOrderChatStore.getState().bumpCustomerUnread('old1');
  act(() => useAuthStore.setState({ isAuthenticated: false, user: null }));
  expect(ids()).toEqual([]);
  expect(usePosUiStore.getState().guestQrPendingCount).toBe(0);
  expect(useOrderChatStore.getState().unreadFromCustomer).toEqual({});
  // After signing out the set for this event is still there but empty: the hooks have taken their
  // handlers off, and a late event reaches nobody.
  expect(mockSocket.handlers.get('orderCreated')?.size).toBe(0);
});

// Three things are left behind: a search, the last announcement and an order to open. A colleague
// in the same restaurant loses just the search; a user of another restaurant must not find any of
// them.
test('another user finds the menu unsearched, one of another restaurant also no order to hear or open', async () => {
  await open();
  const signIn = (_id: string, restaurantId: string) =>
    act(() => useAuthStore.setState({ isAuthenticated: true, user: { _id, role: 'owner', restaurantId } }));
  useNotificationPreferencesStore.getState().setVoiceLanguage('en');
  // Speech was switched on before this, so that the order leaves an announcement that could be
  // heard again.
  tell('orderCreated', change('guest', { orderType: 'dine-in', customerTableQrOrder: true }));
  await pass(1_000);
  useBillingSearchStore.getState().setSearchInput('dosa');
  usePosUiStore.getState().setPendingQrOrdersNav({ orderId: 'guest', tableName: null });
  const left = () => [
    useBillingSearchStore.getState().searchInput,
    hasLastQrAnnouncement(),
    usePosUiStore.getState().pendingQrOrdersNav?.orderId,
  ];
  signIn('u2', 'r1');
  expect(left()).toEqual(['', true, 'guest']);
  act(() => useAuthStore.setState({ isAuthenticated: false, user: null }));
  signIn('u3', 'r2');
  expect(left()).toEqual(['', false, undefined]);
});
