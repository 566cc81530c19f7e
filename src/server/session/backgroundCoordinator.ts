/*
 * Holds background work off while the session refreshes, recovers or signs out. One flag, not a count: whoever resumes
 * first resumes for all.
 */

let isPaused = false;
let waiters: (() => void)[] = [];

export function pauseBackgroundTasks(): void {
  isPaused = true;
}

export function resumeBackgroundTasks(): void {
  isPaused = false;
  const released = waiters;
  waiters = [];
  for (const release of released) release();
}

/** Runs the task once background work is allowed; null, without running it, when it is paused again by then. */
export async function runWhenBackgroundAllowed<T>(task: () => T | Promise<T>): Promise<T | null> {
  if (isPaused) await new Promise<void>((resolve) => waiters.push(resolve));
  return isPaused ? null : task();
}
