/*
 * Runs the print records and the alert limit against one in-memory sandbox, with a fake clock that
 * begins at 1,000,000 ms. Each call of `start` loads both modules anew, so a test that calls it
 * again sees just what had reached storage. Assertions go through the store's own methods or read
 * the stored JSON directly.
 */
import { sandbox } from '@/platform/sandbox';

const KEY = 'tavolex-local-print-state-v1';

/** As after a start of the app: what is in memory is gone. */
function start() {
  jest.resetModules();
  // The reloaded modules must get this same sandbox: with another one, storage would not outlast
  // the restart.
  jest.doMock('@/platform/sandbox', () => ({ sandbox }));
  return {
    ...jest.requireActual<typeof import('./localPrintStore')>('./localPrintStore').LocalPrintStore,
    ...jest.requireActual<typeof import('./printWarning')>('./printWarning'),
  };
}

const stored = () => JSON.parse(sandbox.memory<string>('storage').get(KEY) ?? '[]');

beforeEach(() => {
  sandbox.reset();
  jest.useFakeTimers({ now: 1_000_000 });
});
afterEach(() => jest.useRealTimers());

test('a printed ticket stays printed, over restarts too', async () => {
  let store = start();
  await store.markPrinting(' k1 ', 'j1');
  await store.markFailed('k1', 'x'.repeat(200));
  expect(await store.getRecord('k1')).toMatchObject({ status: 'FAILED', attempts: 1, printJobId: 'j1' });
  expect(stored()[0].reason).toHaveLength(160);

  await store.markPrinted('k1');
  await store.markPrinting('k1');
  await store.markFailed('k1');
  store = start();
  expect(await store.isPrinted('k1')).toBe(true);
  expect(await store.getLastPrintedAt()).toBe(1_000_000);
});

test('a print without news for 90 seconds has died', async () => {
  await start().markPrinting('k1');
  const store = start();
  jest.advanceTimersByTime(90_000);
  expect(await store.isPrintedOrActivelyPrinting('k1')).toBe(true);
  jest.advanceTimersByTime(1);
  expect(await store.isPrintedOrActivelyPrinting('k1')).toBe(false);
});

test.each([
  ['that has been silent since', 61_000, 1, true],
  ['that may still be at it', 59_000, 1, false],
  ['that has reported a failure since', 61_000, 2, false],
])('a ticket may be on paper when another device had it %s', async (_which, ms, failures, isInDoubt) => {
  const store = start();
  await store.markFailed('k1', 'lost', 'j1', 1);
  // The second call reports 0 failures, no more than the 1 on record, so `sinceMs` keeps the time
  // of the first. After 61,000 ms with still 1 failure the silence exceeds 60,000 ms; a count of 2
  // shows that the other device did report.
  jest.advanceTimersByTime(ms);
  // Events don't tell how many failures there were.
  await store.markFailed('k1', 'lost', 'j1', 0);
  await start().markPrinting('k1', 'j1', { failures });
  expect(stored()[0].isInDoubt).toBe(isInDoubt);
});

test('a clock that is set back doesn’t hold up a ticket that died', async () => {
  jest.setSystemTime(10_000_000);
  await start().markPrinting('k1');
  jest.setSystemTime(1_000_000);
  expect(await start().isPrintedOrActivelyPrinting('k1')).toBe(false);
});

test('the 500 newest records are kept', async () => {
  // `k0` is the newest at 500 and `k499` the oldest at 1. Loading sorts by time, so the 501st
  // record pushes out `k499`.
  const old = Array.from({ length: 500 }, (_, at) => ({
    key: `k${at}`,
    status: 'printed',
    updatedAt: 500 - at,
  }));
  sandbox.memory('storage').set(KEY, JSON.stringify([...old, { status: 'PRINTED' }, 7]));
  const store = start();
  await store.markPrinted('new');
  expect([await store.isPrinted('k0'), await store.isPrinted('k499'), stored().length]).toEqual([
    true,
    false,
    500,
  ]);
});

test('a device that can’t read or write its records for a while loses none', async () => {
  await start().markPrinted('old');
  const store = start();
  sandbox.fail('storage.getItem', 'busy', 2);
  await store.markPrinted('k1');
  sandbox.fail('storage.setItem', 'full', 1);
  await store.markPrinted('k2');
  expect(await store.isPrinted('k2')).toBe(true);
  // Each store writes the whole map, so this one also brings `k1` and `k2` to storage.
  await store.markPrinted('k3');
  expect(stored().map(({ key }: { key: string }) => key)).toEqual(['old', 'k1', 'k2', 'k3']);
});

test('staff are told of unprinted tickets once a minute', () => {
  const { shouldShowAutoPrinterOfflineAlert } = start();
  const at = 10_000_000;
  // The refused call leaves the last alert at `at`, so `at + 60_000` is exactly one gap later. The
  // last time lies 120,000 ms back, and the distance counts in either direction.
  const times = [at, at + 59_999, at + 60_000, at - 60_000];
  expect(times.map(shouldShowAutoPrinterOfflineAlert)).toEqual([true, false, true, true]);
});
