/*
 * Checks with fake time that `useNow` shares its timers and clears them.
 */
import { act, renderHook } from '@testing-library/react-native';
import { useNow } from './useNow';

test('clocks that tick in the same steps share a timer, and one goes on when another has gone', () => {
  jest.useFakeTimers({ now: 0 });
  const clocks = [1_000, 1_000, 60_000, null].map((ms) => renderHook(() => useNow(ms)));
  expect(jest.getTimerCount()).toBe(2);
  act(() => jest.advanceTimersByTime(1_000));
  clocks[0]?.unmount();
  act(() => jest.advanceTimersByTime(59_000));
  // The first clock left after one second and keeps 1,000. Its neighbour ticked on to 60,000, and
  // the one with null still shows its start.
  expect(clocks.map(({ result }) => result.current)).toEqual([1_000, 60_000, 60_000, 0]);
  for (const { unmount } of clocks.slice(1)) unmount();
  expect(jest.getTimerCount()).toBe(0);
  jest.useRealTimers();
});
