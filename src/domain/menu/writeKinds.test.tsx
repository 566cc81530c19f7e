/*
 * Checks how changes to dishes behave when they are saved, wait without a network, are sent later
 * or are refused. The transport plays the server: it reads and writes `books`, while `isAway`,
 * `refuses` and `held` decide whether and when it answers. A test opens the menu through the hook,
 * makes changes, and compares what the screen shows with what `books` holds. `comeBack` restores
 * the network and sends what waits.
 */
import { notifyManager, QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { act, renderHook, waitFor } from '@testing-library/react-native';
import type { PropsWithChildren } from 'react';
import { sandbox } from '@/platform/sandbox';
import { attachQueryClient } from '@/server/cache/queryClientSingleton';
import { showWaitingChanges } from '@/server/cache/waitingChanges';
import { apiClient } from '@/server/http/client';
import { flushQueuedMutations } from '@/server/offline/offlineMutationQueue';
import { listRefusedMutations } from '@/server/offline/refusedMutations';
import { AuthSessionManager } from '@/server/session/AuthSessionManager';
import { MINUTE, storeSession, tokenFor } from '@/testing/launchApp';
import { transportTo } from '@/testing/transport';
import { itemId, sortMenuItemsByPriority } from './accessors';
import { saveMenuItemChanges, setMenuItemAvailable } from './changes';
import { moveMenuItem } from './moves';
import type { MenuItem } from './types';
import { useMenuItems } from './useMenu';
import './writeKinds';

notifyManager.setNotifyFunction((notify) => act(notify));

const client = new QueryClient({
  defaultOptions: { queries: { gcTime: Number.POSITIVE_INFINITY, retryDelay: 0 } },
});
attachQueryClient(client);
const Cache = ({ children }: PropsWithChildren) => (
  <QueryClientProvider client={client}>{children}</QueryClientProvider>
);

/** What the server has. */
let books: MenuItem[];
let isAway = false;
let refuses = false;
let readings = 0;
/** Writes are answered when it is done. */
let held: Promise<void> | undefined;

apiClient.defaults.adapter = transportTo(async ({ method, path, body }) => {
  // Comes first, so without a network readings are lost as well as writes, and `readings` doesn't
  // count them.
  if (isAway) return 'lost';
  if (method === 'GET') {
    if (!path.startsWith('/menu?')) return {};
    readings += 1;
    const query = new URLSearchParams(path.slice('/menu?'.length));
    const [page, limit] = [Number(query.get('page') ?? 1), Number(query.get('limit'))];
    return { body: { data: books.slice((page - 1) * limit, page * limit) } };
  }
  // While `held` is undefined this lets the write pass at once. The refusal is decided after it,
  // so a screen can be looked at before either answer.
  await held;
  if (refuses) return { status: 403, body: { message: 'No.' } };
  // A path that belongs to no dish, such as `/orders`, leaves every dish as it is. The body is
  // laid over the dish, so members that weren't sent keep their values.
  books = books.map((dish) => (path === `/menu/${dish._id}` ? { ...dish, ...(body as object) } : dish));
  return { body: { data: books.find(({ _id }) => path === `/menu/${_id}`) } };
});

beforeAll(async () => {
  sandbox.reset();
  const user = { _id: 'owner', name: 'Imran', restaurant_id: 'r1' };
  storeSession({ accessToken: tokenFor(15 * MINUTE), refreshToken: 'r1', generation: 1, user });
  showWaitingChanges();
  AuthSessionManager.markConsumersBound();
  await AuthSessionManager.hydrate();
});

afterAll(() => AuthSessionManager.stopWatchdog());

// `readings` and `passedMs` aren't reset here: the test that counts readings sets its own zero,
// and the clock only moves forward.
beforeEach(() => {
  books = ['Tea', 'Soup', 'Rice'].map((name, place) => ({
    _id: `d${place + 1}`,
    name,
    price: 300,
    category: 'Mains',
    isAvailable: true,
    sortOrder: place + 1,
  }));
  isAway = false;
  refuses = false;
});
afterEach(() => client.clear());

async function open() {
  const { result, unmount } = renderHook(() => useMenuItems('r1'), { wrapper: Cache });
  // A function, not a value: each call looks into the latest render, so a test never compares with
  // a dish from before its change.
  const dish = (id = 'd1') => result.current.all.find((item) => itemId(item) === id)!;
  await waitFor(() => expect(dish()).toBeDefined());
  // The first page may be there while others are still on their way; a test begins when the
  // reading has come to rest.
  await waitFor(() => expect(result.current.isFetching).toBe(false));
  return { dish, all: () => result.current.all, unmount };
}

/** As the editor saves it: with the dish in view as it was when the form was opened. */
const save = (seen: MenuItem, changes: object) =>
  act(async () => {
    // A save that fails doesn't end the test, because the checks look at the dish and at `books`
    // instead. The random text gives each save an id of its own.
    await saveMenuItemChanges('r1', seen, changes, null, `${Math.random()}`).catch(() => undefined);
  });

/**
 * Taken before the spy is set; calling `Date.now` inside the replacement would call the
 * replacement again without end.
 */
const { now } = Date;
let passedMs = 0;
jest.spyOn(Date, 'now').mockImplementation(() => now() + passedMs);

async function comeBack(): Promise<void> {
  isAway = false;
  // Only what `Date.now` tells jumps by a minute; timers keep their real pace. The minutes add up
  // over the tests.
  passedMs += MINUTE;
  await act(async () => void (await flushQueuedMutations()));
}

test('a price that was saved is not replaced by an older one that waits', async () => {
  const { dish, unmount } = await open();
  isAway = true;
  await save(dish(), { name: 'Masala Tea', price: 310 });
  await waitFor(() => expect(dish()).toMatchObject({ name: 'Masala Tea', price: 310 }));
  isAway = false;
  // This save reaches the server directly, while the earlier one with the name and 310 was made
  // without a network.
  await save(dish(), { price: 320 });
  await waitFor(() => expect(dish()).toMatchObject({ name: 'Masala Tea', price: 320 }));
  await comeBack();
  // Both saves have to survive in part: the name from the first, the price from the second. A
  // plain replay of the first would put 310 back.
  await waitFor(() => expect(books[0]).toMatchObject({ name: 'Masala Tea', price: 320 }));
  expect(dish().price).toBe(320);
  unmount();
});

test('a price typed without a network on Monday leaves the one that others have set on Tuesday', async () => {
  const { dish, unmount } = await open();
  isAway = true;
  // The form was opened at 300 and without an sku, so that is what the user saw when typing 320
  // and "HOT".
  await save(dish(), { price: 320, sku: 'HOT' });
  await waitFor(() => expect(dish().price).toBe(320));
  const price = { $numberDecimal: '350' } as never;
  // The server's values now differ both from what the user saw and from what was typed, so sending
  // the old change would undo somebody else's. The price comes wrapped in an object, as a decimal.
  const raised = books.map((one) => ({ ...one, price, sku: 'ICED' }));
  // It is found in a long menu, too.
  books = [...Array.from({ length: 1000 }, (_, n) => ({ _id: `other${n}`, name: 'Other' })), ...raised];
  await comeBack();
  const now = { price: 350, sku: 'ICED' };
  // The refused change carries the server's present values for the user to compare, with the price
  // unwrapped to the number 350. The dish itself keeps the wrapped form.
  expect(await listRefusedMutations()).toEqual([expect.objectContaining({ now })]);
  await waitFor(() => expect(dish().price).toEqual({ $numberDecimal: '350' }));
  // The 1000 other dishes stand in front, so this is `d1`.
  expect(books[1000]!.price).toEqual({ $numberDecimal: '350' });
  unmount();
});

test('a dish is sold out as soon as somebody says so, and the last word holds', async () => {
  const { dish, all, unmount } = await open();
  // Set to zero after the menu was opened, so that only readings caused by the switches count.
  readings = 0;
  await act(async () => void (await setMenuItemAvailable(dish(), false)));
  await waitFor(() => expect([dish().isAvailable, books[0]!.isAvailable]).toEqual([false, false]));

  isAway = true;
  await act(async () => void (await setMenuItemAvailable(dish('d2'), false)));
  await waitFor(() => expect(dish('d2').isAvailable).toBe(false));
  // Sales go on, and draw no dish anew.
  const shown = all();
  await act(async () => void (await apiClient.post('/orders', {}).catch(() => undefined)));
  // The very same array: a write that has nothing to do with the menu must not make the list
  // render again.
  expect(all()).toBe(shown);
  // A switch has no other effect: a long menu isn't read for it.
  expect(readings).toBe(0);

  isAway = false;
  // The "sold out" for `d2` was said earlier and without a network; sent after this one, it must
  // not take the dish off sale again.
  await act(async () => void (await setMenuItemAvailable(dish('d2'), true)));
  await comeBack();
  expect([dish('d2').isAvailable, books[1]!.isAvailable]).toEqual([true, true]);
  unmount();
});

test('a dish that is moved stands there at once, and goes back where the server refuses it', async () => {
  const { dish, all, unmount } = await open();
  const order = (dishes: readonly MenuItem[]) => sortMenuItemsByPriority(dishes).map(itemId).join(' ');
  // The refusal comes first because it puts the order back to d1 d2 d3, from which the second
  // round starts again.
  for (const isRefused of [true, false]) {
    refuses = isRefused;
    let answer = () => {};
    // The function given to a promise runs at once, so `answer` already releases the server when
    // it is called below.
    held = new Promise((resolve) => (answer = resolve));
    // Not awaited yet: the move can't finish before `answer` is called, and the new order has to
    // show until then.
    const moved = moveMenuItem('r1', dish('d3'), dish('d1'), 'up');
    await waitFor(() => expect(order(all())).toBe('d3 d1 d2'));
    answer();
    await act(async () => void (await moved));
    await waitFor(() => expect(order(all())).toBe(isRefused ? 'd1 d2 d3' : 'd3 d1 d2'));
    // Refused or not, the screen and the server end with the same order.
    expect(order(books)).toBe(order(all()));
  }
  unmount();
});
