/*
 * Runs `useWrite` against a fake server that books each body under its key, and checks what
 * reaches that server and what the user is told. A test gets a fresh hook from `form`, writes
 * through `save` or `tap`, and then compares the outcome with the booked bodies, the toasts and
 * the alerts. The server, the sandbox and the toast queue are shared by the tests, so they are
 * emptied before each one. Reusing a key shows as one booking, a new key as another.
 */
import { act, renderHook } from '@testing-library/react-native';
import { useToastStore } from '@/domain/notifications/toastStore';
import { LanguageProvider } from '@/i18n';
import { sandbox } from '@/platform/sandbox';
import { OfflineQueuedError } from '@/server/http/errors';
import { useWrite } from './useWrite';

/** Like the real server, this one counts a write once however often it comes with the same key. */
const booked = new Map<string, unknown>();
/**
 * While true, `send` books the body first and throws afterwards, so the server has the write
 * although the hook sees a failure.
 */
let loseReply = false;
const send = jest.fn(async (body: unknown, key: string) => {
  if (!booked.has(key)) booked.set(key, body);
  if (loseReply) throw Object.assign(new Error('Network Error'), { code: 'ERR_NETWORK' });
  return { _id: `vendor-${booked.size}` };
});
const onDone = jest.fn();
const isDuplicate = (error: unknown) => error instanceof Error && error.message === 'duplicate';
/**
 * Read from the store and not from the screen: the wrapper renders the language provider only.
 */
const toasts = () => useToastStore.getState().queue.map(({ title }) => title);
const alerts = () =>
  sandbox.calls.flatMap(({ name, args }) => (name === 'dialogs.alert' ? [args.slice(0, 2)] : []));

/**
 * The empty `act` lets the provider's pending updates finish before the first write.
 */
async function form() {
  const { result, unmount } = renderHook(useWrite, { wrapper: LanguageProvider });
  await act(async () => {});
  const save = (body: unknown, intent?: unknown, page?: string) =>
    result.current.write({
      body,
      intent,
      send,
      title: 'Vendors',
      page,
      // Null for a duplicate means that the caller has told the user already, so the hook shows no
      // alert.
      failed: (error) => (isDuplicate(error) ? null : 'Could not save the vendor.'),
      done: 'Vendor saved',
      onDone,
    });
  return {
    save,
    // `tap` waits until the write is over. Tests that look at a write while it runs, or leave
    // during it, call `save` themselves.
    tap: (...write: Parameters<typeof save>) => act(() => save(...write)),
    isBusy: () => result.current.busy,
    unmount,
  };
}

beforeEach(() => {
  booked.clear();
  sandbox.reset();
  // Forgets the recorded calls but keeps how `send` works; a full reset would take the fake server
  // away.
  jest.clearAllMocks();
  loseReply = false;
  useToastStore.setState({ queue: [] });
});

test('two quick taps write once, and both learn what became of it', async () => {
  const { save, isBusy } = await form();
  let outcomes: Promise<string[]>;
  // This `act` is not awaited, so the three writes start together and `busy` can be read before
  // any has ended.
  act(() => {
    outcomes = Promise.all([
      save({ name: 'Fresh Farms' }),
      save({ name: 'Fresh Farms' }),
      save({ name: 'Other' }),
    ]);
  });
  expect(isBusy()).toBe(true);
  // While one write runs, another value isn't sent. "failed" tells the switch to show the old value again.
  await act(async () => expect(await outcomes).toEqual(['saved', 'saved', 'failed']));
  expect(isBusy()).toBe(false);
  // The third body never got as far as `send`: it differs from the running one and was refused at
  // once.
  expect([...booked.values()]).toEqual([{ name: 'Fresh Farms' }]);
  expect(onDone.mock.calls).toEqual([[{ _id: 'vendor-1' }]]);
  expect(toasts()).toEqual(['Vendor saved']);
  expect(alerts()).toEqual([]);
});

test('content sent again after a lost reply counts once; changed content, or the same once more, is new', async () => {
  const { tap } = await form();
  loseReply = true;
  expect(await tap({ name: 'Fresh' })).toBe('failed');
  expect(await tap({ name: 'Fresh' })).toBe('failed');
  expect(alerts()).toEqual(Array(2).fill(['Vendors', expect.stringMatching('Network unavailable')]));
  expect([...booked.values()]).toEqual([{ name: 'Fresh' }]);
  expect(onDone).not.toHaveBeenCalled();

  loseReply = false;
  // The third try still carries the key of the two failed ones, so nothing is booked. Its success
  // makes the hook forget that key, which is why the same content in the next tap gets a new one
  // and counts as a second booking.
  await tap({ name: 'Fresh' });
  expect([...booked.values()]).toEqual([{ name: 'Fresh' }]);
  await tap({ name: 'Fresh' });
  await tap({ name: 'Fresh Farms' });
  expect([...booked.values()]).toEqual([{ name: 'Fresh' }, { name: 'Fresh' }, { name: 'Fresh Farms' }]);
});

test('another photo in the form is another content, though both look alike as text', async () => {
  const { tap } = await form();
  loseReply = true;
  const photo = new FormData();
  await tap(photo);
  await tap(photo);
  await tap(new FormData());
  // Three sends make two bookings: the first two share one object and so one key, and the other
  // `FormData` gets its own.
  expect(booked.size).toBe(2);
});

test('a write that waits for the network is told as saved', async () => {
  const { tap } = await form();
  send.mockRejectedValueOnce(new OfflineQueuedError({} as never));
  expect(await tap({ name: 'Fresh Farms' })).toBe('queued');
  // There is no reply yet, so `onDone` runs without one.
  expect(onDone.mock.calls).toEqual([[undefined]]);
  expect(alerts()).toEqual([]);
  expect(useToastStore.getState().queue).toMatchObject([
    { title: 'You are offline. Changes will sync when connected.', failed: false },
  ]);
});

test('what the caller tells himself is not told twice, and nothing is called done', async () => {
  const { tap } = await form();
  send.mockRejectedValueOnce(new Error('duplicate'));
  expect(await tap({ name: 'Fresh Farms' })).toBe('failed');
  expect([alerts(), toasts()]).toEqual([[], []]);
});

test('after the user has gone on, nothing navigates any more, but a failure is still told', async () => {
  // Unmounts before the reply can arrive. The write itself runs on, and only `onDone` and the busy
  // state depend on the screen still being there.
  const leaveWhileSaving = async () => {
    const { save, unmount } = await form();
    let outcome = Promise.resolve('');
    act(() => {
      outcome = save({ name: 'Fresh Farms' }, undefined, 'Vendor settings');
    });
    unmount();
    return outcome;
  };
  expect(await leaveWhileSaving()).toBe('saved');
  loseReply = true;
  expect(await leaveWhileSaving()).toBe('failed');
  expect(onDone).not.toHaveBeenCalled();
  // The page replaces the title "Vendors", since the alert now appears over another screen.
  expect(alerts()).toEqual([['Vendor settings: not saved', expect.any(String)]]);
});

test('a reason that is added after a lost reply makes no second adjustment', async () => {
  const { tap } = await form();
  const intent = { quantity: 10, type: 'add' };
  loseReply = true;
  expect(await tap(intent, intent)).toBe('failed');
  loseReply = false;
  // The body has changed but the intent has not, so the key is reused and the server keeps the
  // first body, the one without the reason.
  expect(await tap({ ...intent, reason: 'From the market' }, intent)).toBe('saved');
  expect([...booked.values()]).toEqual([intent]);
});
