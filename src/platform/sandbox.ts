/*
 * The remote control of the device stand-ins. Test doubles and the browser's own files note here what was asked of them
 * and take their answers from here. A browser test reaches it as `globalThis.__device`; answers that must stand before
 * the app loads go into `globalThis.__devicePresets`, an object of name → value.
 *
 * Names are "module.operation", such as "secureStore.set".
 */

export interface DeviceCall {
  name: string;
  args: unknown[];
}

interface Failure {
  error: unknown;
  remaining: number;
}

const calls: DeviceCall[] = [];
const values = new Map<string, unknown>();
const failures = new Map<string, Failure>();
const watchers = new Map<string, Set<(value: unknown) => void>>();
const memories = new Map<string, Map<string, unknown>>();

export const sandbox = {
  /** Everything that was asked of the device, oldest first. */
  calls: calls as readonly DeviceCall[],

  /** What `name` answers from now on; stand-ins that follow a state (network, app state) report the change. */
  set(name: string, value: unknown): void {
    values.set(name, value);
    for (const watcher of watchers.get(name) ?? []) watcher(value);
  },

  /** Makes `name` fail: always, or the next `times` times. `null` ends it. A text becomes an Error. */
  fail(name: string, error: unknown, times = Number.POSITIVE_INFINITY): void {
    if (error === null) failures.delete(name);
    else
      failures.set(name, { error: typeof error === 'string' ? new Error(error) : error, remaining: times });
  },

  /** Forgets calls, answers, failures and everything that the stand-ins keep in memory. */
  reset(): void {
    calls.length = 0;
    values.clear();
    failures.clear();
    for (const memory of memories.values()) memory.clear();
  },

  // For the stand-ins:

  /** Notes a call, then throws when `name` was told to fail. */
  record(name: string, ...args: unknown[]): void {
    calls.push({ name, args });
    const failure = failures.get(name);
    if (!failure) return;
    failure.remaining -= 1;
    if (failure.remaining <= 0) failures.delete(name);
    throw failure.error;
  },

  read<T>(name: string, fallback: T): T {
    return values.has(name) ? (values.get(name) as T) : fallback;
  },

  watch<T>(name: string, watcher: (value: T) => void): () => void {
    const known = watchers.get(name) ?? new Set();
    watchers.set(name, known);
    known.add(watcher as (value: unknown) => void);
    return () => known.delete(watcher as (value: unknown) => void);
  },

  /** A store that lives until `reset`. */
  memory<T>(name: string): Map<string, T> {
    const memory = memories.get(name) ?? new Map<string, unknown>();
    memories.set(name, memory);
    return memory as Map<string, T>;
  },
};

const world = globalThis as { __device?: typeof sandbox; __devicePresets?: Record<string, unknown> };
world.__device = sandbox;
for (const [name, value] of Object.entries(world.__devicePresets ?? {})) values.set(name, value);
