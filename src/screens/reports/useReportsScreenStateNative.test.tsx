/*
 * Runs the whole state hook of the reports tab against a fake server and a fake clock. `answer`
 * stands in for the HTTP client's `get`, notes each request in `asked` and replies according to a
 * few switches. Tests flip those switches, move the clock or rerender, then compare the hook's
 * result and the noted requests. The query client is shared by the tests, so it and the business
 * day store are emptied before each one.
 */
import { notifyManager, QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { act, renderHook, waitFor } from '@testing-library/react-native';
import type { PropsWithChildren } from 'react';
import { forgetBusinessDay, useBusinessDayStore } from '@/domain/businessDay/businessDayStore';
import { attachQueryClient } from '@/server/cache/queryClientSingleton';
import { apiClient } from '@/server/http';
import { useReportsScreenStateNative } from './useReportsScreenStateNative';

/**
 * Jest lifts `jest.mock` above the imports and lets its factory use outer variables only if their
 * names begin with "mock". It is read at each render, so a test must rerender after changing it.
 */
let mockIsInView = true;
jest.mock('@react-navigation/native', () => ({ useIsFocused: () => mockIsInView }));

// Query results arrive outside React's own events; wrapping the notifications in `act` applies the
// state updates before a test looks.
notifyManager.setNotifyFunction((notify) => act(notify));

/**
 * Without retries a failed request shows as an error at once. Infinite cache time keeps unused
 * queries from being collected when a test moves the clock by hours.
 */
const client = new QueryClient({
  defaultOptions: { queries: { gcTime: Number.POSITIVE_INFINITY, retry: false } },
});
attachQueryClient(client);
const Cache = ({ children }: PropsWithChildren) => (
  <QueryClientProvider client={client}>{children}</QueryClientProvider>
);

const MONDAY = '2026-03-02';
const TUESDAY = '2026-03-03';

/**
 * The switches of the fake server: the date it reports, whether the restaurant has business days,
 * and whether requests fail. `beforeEach` resets them.
 */
let calendarDate: string;
let usesBusinessDays: boolean;
let isDown: boolean;
let asked: string[];

interface Options {
  params?: Record<string, string>;
  __goesAtOnce?: boolean;
}

/** The server of a restaurant that has sold something every day. */
async function answer(path: string, { params = {}, __goesAtOnce }: Options = {}) {
  // `cacheBust` is left out so that the expected strings don't depend on it.
  const { cacheBust: _, ...rest } = params;
  // One line per request: the path, then the parameter values that aren't empty, such as
  // "/reports/dashboard id before". It is noted before the failure below, so failed requests count
  // too.
  asked.push([path, ...Object.values(rest).filter(Boolean), ...(__goesAtOnce ? ['at once'] : [])].join(' '));
  if (isDown) throw new Error('Network Error');
  const summary = { totalRevenue: 100, orderCount: 1, averageOrderValue: 100 };
  // The id stays Monday's even if `calendarDate` moves on; without business days it is null.
  const day = { _id: usesBusinessDays ? `id ${MONDAY}` : null, businessDate: calendarDate, status: 'open' };
  if (path === '/business-day/current') {
    return { data: { status: 'open', data: day, businessDayEnabled: usesBusinessDays } };
  }
  if (path === '/business-day') {
    return { data: { data: [day, { _id: 'id before', businessDate: '2026-03-01', status: 'closed' }] } };
  }
  return { data: { data: { summary, businessDate: calendarDate, calendarDaysInRange: 7 } } };
}

beforeEach(() => {
  client.clear();
  forgetBusinessDay();
  mockIsInView = true;
  isDown = false;
  usesBusinessDays = false;
  calendarDate = MONDAY;
  asked = [];
  jest.spyOn(apiClient, 'get').mockImplementation(answer as typeof apiClient.get);
  // At nine in the evening, twelve hours more lead to the next morning.
  jest.useFakeTimers({ now: new Date(`${MONDAY}T21:00:00`) });
});
afterEach(() => {
  client.clear();
  jest.useRealTimers();
});

/**
 * Waits for the week's comparison, so that a test starts with the first loads behind it.
 */
const open = async () => {
  const hook = renderHook(() => useReportsScreenStateNative(), { wrapper: Cache });
  await waitFor(() => expect(hook.result.current.comparisons.baseline.trail).toBeDefined());
  return hook;
};

// The week before Monday, 2 March runs from 23 February to 1 March. Only the report on display
// carries "at once"; the comparisons don't.
test('a pull asks once for each figure, first for the report, and a tab that nobody sees for none', async () => {
  usesBusinessDays = true;
  const { result, rerender } = await open();
  asked = [];
  await act(() => result.current.refetch());
  expect(asked.sort()).toEqual([
    '/business-day 31 1',
    '/business-day/current',
    '/reports/dashboard id 2026-03-02 at once',
    '/reports/dashboard id before',
    '/reports/dashboard-range 2026-02-23 2026-03-01',
  ]);

  // Out of view, neither invalidated queries nor a day and a half of timers may cause a request,
  // yet the last figures stay.
  asked = [];
  mockIsInView = false;
  rerender({});
  await act(() => client.invalidateQueries());
  await act(() => jest.advanceTimersByTimeAsync(36 * 3_600_000));
  expect(asked).toEqual([]);
  expect(result.current.dash?.summary.totalRevenue).toBe(100);
});

// These requests never finish, so only cancelling can end them. Each new date must abort the one
// before and leave the last running.
test('whoever goes quickly from day to day leaves the line free', async () => {
  const { result } = await open();
  act(() => result.current.setMode('custom'));
  const signals: (AbortSignal | undefined)[] = [];
  const wait: typeof apiClient.get = (_path, options) => {
    signals.push(options?.signal as AbortSignal);
    return new Promise(() => undefined);
  };
  jest.spyOn(apiClient, 'get').mockImplementation(wait);
  for (const date of ['2026-02-01', '2026-02-02', '2026-02-03']) {
    act(() => result.current.setField('pickDateYmd', date));
  }
  expect(signals.map((signal) => signal?.aborted)).toEqual([true, true, false]);
});

// A typed start date is kept, while the untouched end date follows the calendar from Monday to
// Tuesday.
test('a report left open over night is the new day’s in the morning', async () => {
  const { result } = await open();
  act(() => result.current.setMode('range'));
  act(() => result.current.setField('rangeFrom', '2026-02-01'));
  expect(result.current.period).toEqual({ from: '2026-02-01', to: MONDAY });
  act(() => result.current.setMode('today'));

  calendarDate = TUESDAY;
  isDown = true;
  await act(() => jest.advanceTimersByTimeAsync(12 * 3_600_000));
  // Gives the failed requests time to settle into an error.
  await act(() => jest.advanceTimersByTimeAsync(1_000));
  // Monday's figures must not show on Tuesday.
  expect(result.current).toMatchObject({ dash: undefined, dashError: true });
  isDown = false;
  await act(() => result.current.refetch());
  expect(result.current.dash?.businessDate).toBe(TUESDAY);
  // Once Tuesday is the current day, Monday is the day before it and is asked for as its
  // comparison.
  expect(asked).toContain(`/reports/dashboard ${MONDAY}`);
  act(() => result.current.setMode('range'));
  expect(result.current.period).toEqual({ from: '2026-02-01', to: TUESDAY });
});

// Nothing has been answered at first, so there is no error yet.
test('a trading day that can’t be read is a failed load, which mends itself', async () => {
  isDown = true;
  const { result } = renderHook(() => useReportsScreenStateNative(), { wrapper: Cache });
  expect(result.current.dashError).toBe(false);
  await act(() => jest.advanceTimersByTimeAsync(1_000));
  expect(result.current).toMatchObject({ dash: undefined, dashError: true });
  isDown = false;
  // When the network returns, other parts of the app ask for the business day too.
  await act(() => useBusinessDayStore.getState().fetchCurrentDay({ ensure: false }));
  await act(() => jest.advanceTimersByTimeAsync(1_000));
  expect(result.current).toMatchObject({ dash: { businessDate: MONDAY }, dashError: false });
});

// Covers a date without leading zeros, a day that doesn't exist, an empty field and a start after
// the end. The range loaded earlier must not stay on screen for them.
test('dates that make no period are asked for by nobody, and can’t be downloaded', async () => {
  const { result } = await open();
  act(() => result.current.setMode('range'));
  await act(() => jest.advanceTimersByTimeAsync(10));
  asked = [];
  for (const [from, problem] of [
    ['2026-3-1', 'reportDatesIncomplete'],
    ['2026-02-30', 'reportDatesIncomplete'],
    ['', 'reportDatesIncomplete'],
    [TUESDAY, 'reportAdjustRangeHint'],
  ]) {
    act(() => result.current.setField('rangeFrom', from ?? ''));
    expect(result.current).toMatchObject({ downloadProblem: problem, dash: undefined, dashError: false });
  }
  expect(asked).toEqual([]);
});
