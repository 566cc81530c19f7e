/*
 * Runs the till against the sandbox's storage and checks what reaches the device, in which pieces
 * and when. The till keeps its state at module level, so the tests share it and each must begin
 * with nothing left to write. Failures are injected by operation name and count, which lets a test
 * follow one change through a failed write to the one that stores it.
 */
import { sandbox } from '@/platform/sandbox';
import { isTillStored, openTill, putInTill, removeFromTill, saveTill } from '@/platform/till';

const onDevice = sandbox.memory<string>('storage');
const writes = () =>
  sandbox.calls.flatMap(({ name, args }) =>
    name === 'storage.multiSet' ? [Object.fromEntries(args[0] as [string, string][])] : [],
  );

// Waiting first lets writes and deletions left by the previous test end before the sandbox is
// reset; otherwise they could land in the next test.
beforeEach(async () => {
  await isTillStored();
  sandbox.reset();
});

test('what changes in one step is written in one piece, as it is when it is written', async () => {
  let count = 1;
  putInTill('cart', () => `${count} dishes`);
  putInTill('sale', () => 'none');
  removeFromTill('hold');
  putInTill('sale', () => 'one');
  // Changed after `putInTill` but before the write begins, so the stored text must say 0, not 1.
  count = 0;
  await saveTill();
  expect(writes()).toEqual([{ cart: '0 dishes', hold: 'null', sale: 'one' }]);
  // A removed text is written as "null" together with the others, and its key is deleted afterwards.
  await isTillStored();
  // `saveTill` resolves before the deletion runs. The next write queues behind that deletion, so
  // after `isTillStored` the key is gone.
  expect([...onDevice.keys()]).toEqual(['cart', 'sale']);
});

test('what the device failed to store goes with the next write, or with the next try', async () => {
  jest.useFakeTimers();
  sandbox.fail('storage.multiSet', 'full', 1);
  putInTill('hold', () => 'tea');
  await expect(saveTill()).rejects.toThrow('full');
  putInTill('cart', () => 'toast');
  await saveTill();
  expect(writes().at(-1)).toEqual({ hold: 'tea', cart: 'toast' });

  // Two failures use up both tries of `isTillStored`, so only the timer, 5 seconds later, can
  // store the text.
  sandbox.fail('storage.multiSet', 'full', 2);
  putInTill('hold', () => 'coffee');
  expect(await isTillStored()).toBe(false);
  await jest.advanceTimersByTimeAsync(5_000);
  expect(onDevice.get('hold')).toBe('coffee');
  jest.useRealTimers();
});

test('nothing is written before the stored till was read, also when that fails at first', async () => {
  onDevice.set('orders/1', 'tea').set('orders/2', 'null');
  sandbox.fail('storage.getItem', 'locked', 1);
  const restored: object[] = [];
  openTill({ prefix: 'orders', restore: (texts) => restored.push(Object.fromEntries(texts)) });
  // The text counts the restored parts when it is made, so "1 parts read" proves that reading came
  // before writing.
  putInTill('cart', () => `${restored.length} parts read`);
  await expect(saveTill()).rejects.toThrow('locked');
  expect([onDevice.get('cart'), restored]).toEqual([undefined, []]);
  await saveTill();
  expect([onDevice.get('cart'), restored]).toEqual(['1 parts read', [{ 'orders/1': 'tea' }]]);
  await isTillStored();
  expect(onDevice.has('orders/2')).toBe(false);
});
