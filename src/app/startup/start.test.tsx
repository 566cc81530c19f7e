/*
 * Tests the start hook and the retry rules of the query client on fake timers, with a sandbox that
 * records platform calls such as hiding the splash screen. The tests of the hook replace
 * `checkAuth` in the auth store, so that each decides whether the stored session is found or
 * hangs. They step to 1 ms before a time limit and then over it, which pins the limit exactly.
 */
import { act, renderHook } from '@testing-library/react-native';
import { useAppLockStore } from '@/domain/appLock/appLockStore';
import { sandbox } from '@/platform/sandbox';
import { AuthSessionEndedError, AuthTransientError } from '@/server/http/errors';
import { useAuthStore } from '@/server/session/authStore';
import { queryClient } from './queryClient';
import { useStart } from './useStart';

/**
 * Stands for a check that hangs: it neither resolves nor rejects.
 */
const never = new Promise<void>(() => {});
const checkAuth = jest.fn<Promise<void>, []>();
const isSplashGone = () => sandbox.calls.some(({ name }) => name === 'splash.hide');
const pass = (ms: number) => act(() => jest.advanceTimersByTimeAsync(ms));

beforeEach(() => {
  sandbox.reset();
  jest.useFakeTimers();
  useAuthStore.setState({ checkAuth });
  useAppLockStore.setState({ hydrated: true });
});

test('the screens come with the session and the fonts, and the splash screen goes with the screens', async () => {
  checkAuth.mockResolvedValue();
  useAppLockStore.setState({ hydrated: false });
  const { result } = renderHook(useStart);
  // Advancing by 0 ms lets promises that are already resolved run their callbacks, without using
  // up any time limit.
  await pass(0);
  expect(result.current.isReady).toBe(false);
  await act(() => useAppLockStore.getState().hydrate());
  expect(result.current.isReady).toBe(true);
  expect(isSplashGone()).toBe(false);
  await act(async () => result.current.onNavigationReady());
  expect(isSplashGone()).toBe(true);
});

test('a session that hangs, fonts that fail and screens that never report keep nobody out', async () => {
  checkAuth.mockReturnValue(never);
  sandbox.set('fonts.ready', false);
  const { result } = renderHook(useStart);
  // The fonts are given up at 3000 ms and the session check at 6000 ms. Both clocks start
  // together, so the longer one decides.
  await pass(5999);
  expect(result.current.isReady).toBe(false);
  await pass(1);
  expect(result.current.isReady).toBe(true);
  // The wait for the navigation starts only once `isReady` is true, so the splash screen goes at
  // 6000 + 2500 = 8500 ms at the latest.
  await pass(2499);
  expect(isSplashGone()).toBe(false);
  await pass(1);
  expect(isSplashGone()).toBe(true);
});

test('a device that never tells whether the app is locked gets a word after 6 s, and no look inside', async () => {
  checkAuth.mockResolvedValue();
  useAppLockStore.setState({ hydrated: false });
  const { result } = renderHook(useStart);
  await pass(5999);
  expect([result.current.isStuck, isSplashGone()]).toEqual([false, false]);
  await pass(1);
  // An overdue lock differs from an overdue session: `isReady` stays false, and the splash screen
  // goes only so that the message can be seen.
  expect(result.current).toMatchObject({ isStuck: true, isReady: false });
  expect(isSplashGone()).toBe(true);
});

// The delays add up. For a session being renewed they are 500 + 500 * 0 = 500 and 500 + 500 * 1 =
// 1000, which gives tries at 0, 500 and 1500. Another failure gets one more try after 1000 * 2 **
// 0 = 1000.
test.each([
  ['an ended session', [0], new AuthSessionEndedError()],
  ['a session that is being renewed', [0, 500, 1500], new AuthTransientError()],
  ['any other failure', [0, 1000], new Error('500')],
])('a query that meets %s is tried at %j ms', async (_, expected, error) => {
  const begin = Date.now();
  const tries: number[] = [];
  const result = queryClient.fetchQuery({
    queryKey: [error.name],
    retry: queryClient.getDefaultOptions().queries?.retry,
    gcTime: Number.POSITIVE_INFINITY,
    queryFn: async () => {
      tries.push(Date.now() - begin);
      throw error;
    },
  });
  // Attached before the clock moves: the query fails while the timers advance, and without a
  // handler by then the rejection would count as unhandled.
  result.catch(() => {});
  await jest.advanceTimersByTimeAsync(10_000);
  await expect(result).rejects.toBe(error);
  expect(tries).toEqual(expected);
});
