/*
 * Runs the menu hooks against a pretend server and checks what they show, what they ask for and
 * what stays on the device. The spy on `apiClient.get` answers from `menu` and `categories`, which
 * a test may change between two readings, and notes the page numbers in `asked`. The query client
 * is shared and cleared after each test. Each test has its own restaurant id, so that a device
 * copy saved in one isn't found by another.
 */
import { notifyManager, QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { act, renderHook, waitFor } from '@testing-library/react-native';
import type { PropsWithChildren } from 'react';
import { sandbox } from '@/platform/sandbox';
import { storage } from '@/platform/storage';
import { attachQueryClient } from '@/server/cache/queryClientSingleton';
import { apiClient } from '@/server/http';
import { loadCategoriesCache, loadMenuCache, replaceMenuCache, saveCategoriesCache } from './deviceCopy';
import type { MenuItem } from './types';
import { useCategories, useMenuItems } from './useMenu';

// Query results arrive outside React's own events; wrapped in `act`, their renders are finished
// before the next check.
notifyManager.setNotifyFunction((notify) => act(notify));

/**
 * Without a finite `gcTime` no clean-up timer is left running after a test, and a retry follows at
 * once instead of after a growing pause.
 */
const client = new QueryClient({
  defaultOptions: { queries: { gcTime: Number.POSITIVE_INFINITY, retryDelay: 0 } },
});
const Cache = ({ children }: PropsWithChildren) => (
  <QueryClientProvider client={client}>{children}</QueryClientProvider>
);
attachQueryClient(client);

/** The server's menu; null: there is no way to it. */
let menu: MenuItem[] | null = [];
const asked: number[] = [];
let failingPage = 0;

let categories: object[] = [];

jest.spyOn(apiClient, 'get').mockImplementation(async (url, config) => {
  // Answered before the page is noted, so `asked` holds the pages of the menu alone.
  if (url === '/menu/categories') return { data: { data: categories } };
  const { page, limit } = config!.params as { page: number; limit: number };
  // Noted before the failure below, so attempts that fail count too.
  asked.push(page);
  if (!menu || page === failingPage) throw Object.assign(new Error('Network Error'), { code: 'ERR_NETWORK' });
  // Pages count from 1: with a limit of 200, page 3 of 450 dishes is the slice from 400, which
  // holds 50. Every answer has new objects, so a dish that stays identical over a refetch was kept
  // by the client, not by this server.
  const data = menu.slice((page - 1) * limit, page * limit).map((item) => ({ ...item }));
  const pagination = { page, pages: Math.ceil(menu.length / limit), total: menu.length };
  return { data: { data, pagination } };
});

const dishes = (count: number) =>
  Array.from({ length: count }, (_, n) => ({ _id: `d${n}`, name: `Dish ${n}`, price: n, category: 'Mains' }));

const open = (restaurantId: string, search = '') =>
  renderHook(() => useMenuItems(restaurantId, null, search), { wrapper: Cache }).result;

beforeEach(() => {
  asked.length = 0;
  failingPage = 0;
});
afterEach(() => client.clear());

test('the whole menu is read, and what is gone from it is gone from the device too', async () => {
  menu = dishes(450);
  // Dish 449 is the last of 450 and stands on the third page, so the search finds it only after
  // the whole menu was read.
  const shown = open('r1', 'Dish 449');
  await waitFor(() => expect(shown.current.items.map(({ name }) => name)).toEqual(['Dish 449']));
  expect(asked).toEqual([1, 2, 3]);
  expect(await loadMenuCache('r1')).toHaveLength(450);

  menu = menu.filter(({ _id }) => _id !== 'd3');
  const before = shown.current.all;
  await act(() => shown.current.refetch());
  await waitFor(() => expect(shown.current.all).toHaveLength(449));
  // The same object, not just an equal one: a dish that didn't change needs no new row on the
  // screen.
  expect(shown.current.all[0]).toBe(before[0]);
  await waitFor(async () => expect(await loadMenuCache('r1')).toHaveLength(449));
});

test('a page that fails is not asked for again and again', async () => {
  menu = dishes(450);
  failingPage = 2;
  const shown = open('r2');
  // Page 2 is asked for twice, the second time as the retry of the query, and then it is left
  // alone.
  await waitFor(() => expect(asked).toEqual([1, 2, 2]));
  await waitFor(() => expect(shown.current.isFetching).toBe(false));
  // Empty turns give the effects of the hook the chance to ask once more, which the check of
  // `asked` below would show.
  for (let turn = 0; turn < 5; turn += 1) await act(async () => {});
  expect(shown.current.items).toHaveLength(200);
  expect(asked).toEqual([1, 2, 2]);
  // The menu wasn't read to its end, so the 200 dishes are merged into the device's copy and don't
  // replace it.
  expect(await loadMenuCache('r2')).toHaveLength(200);
  expect(shown.current.isCutShort).toBe(true);

  failingPage = 0;
  // One call is enough for the rest: page 2 clears the error, and the hook goes on to page 3 by
  // itself.
  await act(() => shown.current.fetchNextPage());
  await waitFor(() => expect(shown.current.items).toHaveLength(450));
  expect(shown.current.isCutShort).toBe(false);
});

test('without a network the menu comes from the device, whole', async () => {
  menu = null;
  await storage.setItem(
    '@tavolex/menu_items_cache_v1/r3',
    JSON.stringify({ items: [...dishes(300), { name: 'nobody' }], savedAt: 1 }),
  );
  const shown = open('r3');
  expect(shown.current.isLoading).toBe(true);
  await waitFor(() => expect(shown.current.items).toHaveLength(300));
  expect(asked).toEqual([]);

  // The refetch fails, but as there are dishes to show, the hook reports `isOfflineCached` and no
  // error.
  await act(() => shown.current.refetch());
  await waitFor(() => expect(shown.current.isOfflineCached).toBe(true));
  expect(shown.current.items).toHaveLength(300);
  expect(shown.current).toMatchObject({ error: null, isLoading: false });
});

test('5,000 dishes outlast a restart, and shrink to the few that are left', async () => {
  // 500 characters of description for each dish make 2.5 million in all, far more than a usual
  // menu.
  const large = dishes(5000).map((dish) => ({ ...dish, description: 'Fresh from the pan. '.repeat(25) }));
  await replaceMenuCache('large', large);
  const afterRestart = () => {
    let copy!: typeof import('./deviceCopy');
    // A freshly loaded module has nothing in memory, as after a restart, while the mock hands it
    // the same storage. `doMock` isn't hoisted, so its factory may use `storage` from outside.
    jest.isolateModules(() => {
      jest.doMock('@/platform/storage', () => ({ storage }));
      copy = require('./deviceCopy');
    });
    return copy.loadMenuCache('large');
  };
  expect(await afterRestart()).toEqual(large);
  await replaceMenuCache('large', large.slice(0, 700));
  expect(await afterRestart()).toHaveLength(700);
});

test('an empty device without a network says so', async () => {
  menu = null;
  const shown = open('r4');
  await waitFor(() => expect(shown.current.error).toBeTruthy());
  expect(shown.current).toMatchObject({ items: [], isLoading: false });
});

test('the categories that the device knows follow the server at once, also when none is left', async () => {
  await saveCategoriesCache('r6', [{ _id: 'c1', name: 'Soup' }]);
  sandbox.fail('storage.getItem', 'busy', 1);
  expect(await loadCategoriesCache('r6')).toHaveLength(1);
  const { result } = renderHook(() => useCategories('r6'), { wrapper: Cache });
  // Set after the hook was rendered, and still in time: the server is asked only when the device's
  // copy has been read.
  categories = [{ _id: 'c1', name: 'Soups' }];
  await waitFor(() => expect(result.current.data).toEqual(categories));
  categories = [];
  await act(() => result.current.refetch());
  await waitFor(() => expect(result.current.data).toEqual([]));
  expect(await loadCategoriesCache('r6')).toEqual([]);
});

test('the first dish of a new restaurant shows within a minute, with its category', async () => {
  jest.useFakeTimers();
  const pass = (ms: number) => act(() => jest.advanceTimersByTimeAsync(ms));
  [menu, categories] = [[], []];
  const shown = open('new');
  const groups = renderHook(() => useCategories('new'), { wrapper: Cache }).result;
  await pass(1_000);
  [menu, categories] = [dishes(1), [{ _id: 'c1', name: 'Mains' }]];
  await pass(61_000);
  // The first reading found nothing; the second, at most 61 seconds later, finds the dish and the
  // category.
  expect([shown.current.items.length, groups.current.data?.length]).toEqual([1, 1]);
  expect(asked).toEqual([1, 1]);
  // Now that there is a dish, half an hour passes without another reading.
  await pass(29 * 60_000);
  expect(asked).toEqual([1, 1]);
  jest.useRealTimers();
});
