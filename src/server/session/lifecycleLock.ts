type LifecycleOwner = 'hydrate' | 'login' | 'refresh' | 'expire' | 'logout' | 'switch_tenant';

/**
 * Proof of holding the lock. A function that holds it passes this on to what it calls, which then runs at once instead of
 * waiting for the lock.
 */
export interface LifecycleTurn {
  /** The operations at work in this turn, the latest last. It ends when none is left. */
  readonly running: LifecycleOwner[];
}

interface LifecycleLockOptions {
  /** The turn of the operation that makes this call, if one does. */
  turn?: LifecycleTurn;
  /** A token refresh: it never waits for a hydrate. */
  allowReentrantRefresh?: boolean;
}

interface Waiting {
  owner: LifecycleOwner;
  start: (turn: LifecycleTurn) => void;
}

let current: LifecycleTurn | null = null;
let line: Waiting[] = [];

/**
 * Lets the session's lifecycle operations run one at a time, in the order in which they ask. `work` starts before this
 * returns when nobody is ahead.
 */
export function withLifecycleLock<T>(
  owner: LifecycleOwner,
  work: (turn: LifecycleTurn) => Promise<T>,
  options: LifecycleLockOptions = {},
): Promise<T> {
  const { turn, allowReentrantRefresh = false } = options;
  const joins = current && (turn === current || (allowReentrantRefresh && isHydrating(current)));
  if (current && !joins) {
    return new Promise((resolve) => line.push({ owner, start: (next) => resolve(run(owner, work, next)) }));
  }
  current ??= { running: [] };
  return run(owner, work, current);
}

export function getLifecycleLockOwner(): LifecycleOwner | null {
  return current?.running.at(-1) ?? null;
}

/** Lets a refresh that waits behind this turn into it. A holder that needs its result would wait for ever. */
export function admitWaitingRefresh(turn: LifecycleTurn): void {
  if (turn !== current) return;
  const refreshes = line.filter((waiting) => waiting.owner === 'refresh');
  line = line.filter((waiting) => waiting.owner !== 'refresh');
  for (const waiting of refreshes) waiting.start(turn);
}

/** A hydrate is at work and nothing has begun to end the session. */
function isHydrating(turn: LifecycleTurn): boolean {
  return (
    turn.running.includes('hydrate') &&
    turn.running.every((owner) => owner === 'hydrate' || owner === 'refresh')
  );
}

async function run<T>(
  owner: LifecycleOwner,
  work: (turn: LifecycleTurn) => Promise<T>,
  turn: LifecycleTurn,
): Promise<T> {
  turn.running.push(owner);
  try {
    return await work(turn);
  } finally {
    turn.running.splice(turn.running.lastIndexOf(owner), 1);
    if (turn.running.length === 0) admitNext();
  }
}

function admitNext(): void {
  const next = line.shift();
  current = next ? { running: [] } : null;
  if (next && current) next.start(current);
}
