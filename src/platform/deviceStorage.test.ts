/*
 * Opens a persisted store over the sandbox's storage, with fake timers to pass the pauses between
 * reading attempts. The first test lets reading succeed late, the second never.
 */
import { create } from 'zustand';
import { persist } from 'zustand/middleware';
import { sandbox } from '@/platform/sandbox';
import { keptFields } from './deviceStorage';

const KEY = 'settings';
const defaults = { printer: null as string | null, copies: 1 };
const open = () =>
  create<typeof defaults>()(
    persist(() => defaults, keptFields<typeof defaults, typeof defaults>(KEY, defaults)),
  );
const stored = () => JSON.parse(sandbox.memory<string>('storage').get(KEY) ?? 'null').state;

beforeEach(() => {
  jest.useFakeTimers();
  sandbox.reset();
  // `printer` has a null default, which accepts any stored value, while "two" can't replace the
  // number in `copies`.
  sandbox.memory('storage').set(KEY, '{"state":{"printer":"tcp://1","copies":"two"},"version":7}');
});
afterEach(() => jest.useRealTimers());

it('waits for a busy device, and takes what a later version has stored where it has its type', async () => {
  // Two failures cost pauses of 50 and 200 ms, well within the second that passes below.
  sandbox.fail('storage.getItem', 'Busy', 2);
  const store = open();
  await jest.advanceTimersByTimeAsync(1_000);
  expect(store.getState()).toEqual({ printer: 'tcp://1', copies: 1 });
  store.setState({ copies: 3 });
  expect(stored()).toEqual({ printer: 'tcp://1', copies: 3 });
});

it('writes nothing over what it has never read', async () => {
  // Outlasts all five attempts, whose pauses add up to 3,050 ms.
  sandbox.fail('storage.getItem', 'Broken', 100);
  const store = open();
  await jest.advanceTimersByTimeAsync(10_000);
  store.setState({ copies: 3 });
  await jest.advanceTimersByTimeAsync(0);
  // The store changed, but `setItem` wrote nothing because no read had succeeded.
  expect(stored()).toMatchObject({ printer: 'tcp://1' });
});
