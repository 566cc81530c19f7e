/*
 * Checks the order in which the lock lets operations in. Operations write to `steps` as they run,
 * and each test compares that list with the expected order. The lock keeps its state in its
 * module, which `beforeEach` doesn't reset, so a test must let all its operations end or the next
 * one would queue behind them.
 */
import { admitWaitingRefresh, type LifecycleTurn, withLifecycleLock } from './lifecycleLock';

let steps: string[];
beforeEach(() => {
  steps = [];
});

/** Work that is done when the test says so. */
function job(name: string) {
  let finish = () => {};
  const done = new Promise<void>((resolve) => {
    finish = resolve;
  });
  const work = async () => {
    steps.push(name);
    await done;
    steps.push(`${name} done`);
  };
  return { work, finish };
}
const settle = () => new Promise((resolve) => setImmediate(resolve));

it('lets operations in one after another, also after a failure', async () => {
  const first = withLifecycleLock('login', async () => {
    steps.push('login');
    throw new Error('No');
  });
  const others = [
    withLifecycleLock('logout', async () => steps.push('logout')),
    withLifecycleLock('login', async () => steps.push('again')),
  ];
  // The first operation starts before `withLifecycleLock` returns; the other two stand in line.
  expect(steps).toEqual(['login']);
  await expect(first).rejects.toThrow('No');
  await Promise.all(others);
  expect(steps).toEqual(['login', 'logout', 'again']);
});

it('runs nested operations at once, and ends the turn with the last of them', async () => {
  const nested = job('logout');
  let ended: LifecycleTurn | undefined;
  const outer = withLifecycleLock('expire', async (turn) => {
    ended = turn;
    // Not awaited, so `expire` ends first. `logout` is then still in `running`, which keeps the
    // turn alive and `login` waiting.
    void withLifecycleLock('logout', nested.work, { turn });
  });
  const next = withLifecycleLock('login', async () => steps.push('login'));
  await outer;
  expect(steps).toEqual(['logout']);
  nested.finish();
  await next;
  expect(steps).toEqual(['logout', 'logout done', 'login']);

  // This turn is over, so passing it on doesn't open the lock any more.
  const holder = job('refresh');
  void withLifecycleLock('refresh', holder.work);
  const late = withLifecycleLock('logout', async () => steps.push('late'), { turn: ended });
  await settle();
  expect(steps).not.toContain('late');
  holder.finish();
  await late;
});

it('never keeps a refresh waiting for a hydrate, nor a hydrate for a refresh behind it', async () => {
  const signOut = job('logout');
  void withLifecycleLock('logout', signOut.work);
  const hydrate = withLifecycleLock('hydrate', async (turn) => {
    steps.push('hydrate');
    // Without this the next line would wait for ever: the refresh stands in line behind this very
    // hydrate.
    admitWaitingRefresh(turn);
    // `waiting` is declared further down, but this work starts only after `signOut.finish()`, when
    // it has its value.
    await waiting;
    await withLifecycleLock('refresh', async () => steps.push('another'), { allowReentrantRefresh: true });
  });
  const waiting = withLifecycleLock('refresh', async () => steps.push('refresh'), {
    allowReentrantRefresh: true,
  });
  signOut.finish();
  await hydrate;
  expect(steps).toEqual(['logout', 'logout done', 'hydrate', 'refresh', 'another']);
});
