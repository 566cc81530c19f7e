/*
 * Checks the app lock from setting a PIN to unlocking, with emphasis on failures halfway. The PIN
 * lives in the secure store as two entries, a salt and then a digest, so a write can break off
 * between them. Most tests turn the lock on, disturb the store or the clock, call `restart` and
 * then see which PIN opens the app. `restart` keeps the sandbox's contents and drops the state in
 * memory, as a new start of the app would.
 */
import { sandbox } from '@/platform/sandbox';
import { secureStore } from '@/platform/secureStore';
import { useAppLockStore } from './appLockStore';

const SALT = 'tavolex.applock.pinSalt.v1';
const DIGEST = 'tavolex.applock.pinHash.v1';
const initial = useAppLockStore.getInitialState();
const lock = () => useAppLockStore.getState();

/** What is in memory goes; what is stored stays. */
async function restart() {
  // `true` replaces the whole state instead of merging, so nothing from before survives except
  // through `hydrate`.
  useAppLockStore.setState(initial, true);
  await lock().hydrate();
}

/**
 * The PIN has to come first: turning the lock on without one is refused.
 */
async function turnOn(pin = '1357') {
  await lock().setPin(pin);
  await lock().setEnabled(true);
}

/** Lets the second of the two writes of a PIN fail; Android can report that of one that reads back all the same. */
function failDigestWrite({ readsBack = false } = {}) {
  // Kept before the spy takes its place; calling `secureStore.set` inside the mock would call the
  // mock again.
  const write = secureStore.set;
  jest.spyOn(secureStore, 'set').mockImplementation(async (key, text) => {
    // The salt is stored in either case. The digest is stored only with `readsBack`, and its write
    // is reported as failed both times.
    if (key !== DIGEST || readsBack) await write(key, text);
    if (key === DIGEST) throw new Error('disk full');
  });
}

beforeEach(async () => {
  sandbox.reset();
  await restart();
});
afterEach(() => jest.restoreAllMocks());

test('a store that is busy for a moment at the start opens no lock', async () => {
  await turnOn();
  // The first reads fail, then the store answers again. Taking a failed read for "no PIN" would
  // start the app unlocked.
  sandbox.fail('secureStore.get', 'busy', 4);
  await restart();
  expect(lock()).toMatchObject({ enabled: true, locked: true });
});

describe('locking', () => {
  beforeEach(() => jest.useFakeTimers());
  afterEach(() => jest.useRealTimers());

  // The columns are the delay, the time away and whether it locks. Being away for exactly the
  // delay counts as too long, and a negative time locks because the clock can't be believed.
  test.each([
    ['immediately', 0, 0, true],
    ['after a minute, back one second earlier', 60_000, 59_000, false],
    ['after a minute, back on the dot', 60_000, 60_000, true],
    ['after a minute, with the clock turned back', 60_000, -3_600_000, true],
  ])('%s', async (_, timeoutMs, awayMs, locks) => {
    await turnOn();
    await lock().setSessionTimeoutMs(timeoutMs);

    lock().handleAppStateChange('inactive');
    // The time passes between "inactive" and "background". If "background" started the count
    // again, the time away would be 0 and the row with exactly 60 seconds would stay open.
    jest.setSystemTime(Date.now() + awayMs);
    lock().handleAppStateChange('background'); // The first step away counts.
    lock().handleAppStateChange('active');

    expect(lock().locked).toBe(locks);
  });

  test('a clock that was turned back by nearly the time away doesn’t open it', async () => {
    await turnOn();
    await lock().setSessionTimeoutMs(60_000);
    lock().handleAppStateChange('background');
    jest.advanceTimersByTime(3_600_000);
    // An hour passes and the clock goes back by 3,590 seconds, so by the date only 10 seconds are
    // gone, less than the delay of 60. It can lock only if the time is measured by something other
    // than the date as well.
    jest.setSystemTime(Date.now() - 3_590_000);
    lock().handleAppStateChange('active');
    expect(lock().locked).toBe(true);
  });

  // With a delay of 0 any absence counts, so a departure noted while the lock was off would lock
  // at the return.
  test('turning it on, and going away while it is off, lock nothing', async () => {
    await lock().setSessionTimeoutMs(0);
    lock().handleAppStateChange('background');
    await turnOn();
    lock().handleAppStateChange('active');
    expect(lock()).toMatchObject({ enabled: true, locked: false });
  });
});

test('a restart locks, and only the right PIN opens', async () => {
  await turnOn('1357');
  await restart();
  expect(lock().locked).toBe(true);
  expect(await lock().verifyPin('1358')).toBe(false);
  expect(lock().locked).toBe(true);
  expect(await lock().verifyPin('1357')).toBe(true);
  expect(lock().locked).toBe(false);
});

test('it needs a PIN, and goes with it', async () => {
  expect(await lock().setEnabled(true)).toBe(false);
  expect(lock().enabled).toBe(false);

  await turnOn();
  await lock().removePin();
  await restart();
  expect(lock()).toMatchObject({ pinSet: false, enabled: false, locked: false });
});

// Anything but a number from 0 upwards falls back to 120,000 ms. The "0" must survive, as it means
// locking at once and is easily lost in a check for truthiness.
test.each([
  [null, 120_000],
  ['0', 0],
  ['abc', 120_000],
  ['-5', 120_000],
])('a stored delay of %p counts as %i ms', async (stored, expected) => {
  // With null nothing is stored, which is the case of a device where the delay was never set.
  if (stored) await secureStore.set('tavolex.applock.timeoutMs.v1', stored);
  await restart();
  expect(lock().sessionTimeoutMs).toBe(expected);
});

describe('a lock that is on always has a PIN that opens it', () => {
  // The setting that the lock is on is still stored, but half a PIN can't be checked. Starting
  // locked would shut the user out for good.
  test.each([SALT, DIGEST])('without %s it is off', async (missing) => {
    await turnOn();
    await secureStore.remove(missing);
    await restart();
    expect(lock()).toMatchObject({ pinSet: false, enabled: false, locked: false });
  });

  test.each([
    ['cannot be stored: the old PIN holds', false, '1111', '2222'],
    ['reads back although storing it failed: it holds', true, '2222', '1111'],
  ])('a new PIN that %s', async (_, readsBack, right, wrong) => {
    await turnOn('1111');
    failDigestWrite({ readsBack });
    // `setPin` rejects in both cases, so its failure alone doesn't tell which PIN holds; what
    // reads back after the restart decides.
    await expect(lock().setPin('2222')).rejects.toThrow('disk full');
    await restart();
    expect(lock().locked).toBe(true);
    expect(await lock().verifyPin(wrong)).toBe(false);
    expect(await lock().verifyPin(right)).toBe(true);
  });

  test('a first PIN that cannot be stored leaves nothing behind', async () => {
    failDigestWrite();
    await expect(lock().setPin('2222')).rejects.toThrow('disk full');
    // The salt was written before the digest failed, so it has to be taken away again.
    expect(await secureStore.get(SALT)).toBeNull();
    expect(lock().pinSet).toBe(false);
  });

  test('killed between the two writes of a new PIN, the old one holds and can be changed', async () => {
    await turnOn('1111');
    const write = secureStore.set;
    // The digest write never settles, which imitates an app that is killed at that point: neither
    // the success path nor the clean-up after an error gets to run.
    const killed = jest
      .spyOn(secureStore, 'set')
      .mockImplementation((key, text) => (key === DIGEST ? new Promise(() => {}) : write(key, text)));
    void lock().setPin('2222');
    // Gives `setPin` time to store the salt and reach the digest. Awaiting `setPin` itself would
    // hang.
    await new Promise(setImmediate);
    killed.mockRestore();

    await restart();
    // The old digest is still stored, so the salt it was made with must have outlived the write of
    // the new one.
    expect(await lock().verifyPin('1111')).toBe(true);
    await lock().setPin('3333');
    await restart();
    expect(await lock().verifyPin('1111')).toBe(false);
    expect(await lock().verifyPin('3333')).toBe(true);
    // After a complete change the entry has its plain length again, with nothing left over from
    // the interrupted one.
    expect(await secureStore.get(SALT)).toHaveLength(36);
  });

  test('removing the PIN fails before it is gone', async () => {
    await turnOn('1111');
    // Removing begins with a write, so a store that refuses writes stops it while the PIN is still
    // whole.
    sandbox.fail('secureStore.set', 'disk full');
    await expect(lock().removePin()).rejects.toThrow('disk full');
    sandbox.fail('secureStore.set', null);
    await restart();
    expect(await lock().verifyPin('1111')).toBe(true);
  });
});

describe('biometrics', () => {
  const enroll = (kinds: string[]) => {
    sandbox.set('biometrics.hasHardware', true);
    sandbox.set('biometrics.isEnrolled', true);
    sandbox.set('biometrics.kinds', kinds);
  };

  test('the preferred kind is named in the prompt, and opens the app', async () => {
    // Iris comes first in the device's list, yet the prompt names the fingerprint: the store's own
    // preference decides, not the order reported.
    enroll(['iris', 'fingerprint']);
    await turnOn();
    await restart();
    expect(await lock().tryBiometricUnlock()).toBe(true);
    expect(sandbox.calls.at(-1)?.args).toEqual([
      { message: 'Unlock Tavolex with Fingerprint', cancelLabel: 'Use PIN' },
    ]);
    expect(lock().locked).toBe(false);
  });

  test('no prompt while the lock is off; a cancelled one opens nothing', async () => {
    enroll(['face']);
    sandbox.set('biometrics.prompt', false);
    // Nothing is stored at this point, so the lock is off and the user must not be asked at all.
    await restart();
    expect(await lock().tryBiometricUnlock()).toBe(false);
    expect(sandbox.calls).not.toContainEqual(expect.objectContaining({ name: 'biometrics.prompt' }));

    await turnOn();
    await restart();
    expect(await lock().tryBiometricUnlock()).toBe(false);
    expect(lock().locked).toBe(true);
  });
});
