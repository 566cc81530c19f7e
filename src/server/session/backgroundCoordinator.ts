/*
 * Holds background work off while the session refreshes, recovers or signs out. One flag, not a count: whoever resumes
 * first resumes for all.
 */

let pauseReason: string | null = null;
let waiters: (() => void)[] = [];

export function pauseBackgroundTasks(reason: string): void {
  pauseReason = reason;
}

export function resumeBackgroundTasks(): void {
  pauseReason = null;
  const released = waiters;
  waiters = [];
  for (const release of released) release();
}

export function isBackgroundPaused(): boolean {
  return pauseReason !== null;
}

export function getBackgroundPauseReason(): string | null {
  return pauseReason;
}

/** Resolves at once while nothing is paused, else at the next resume. */
export function waitUntilBackgroundAllowed(): Promise<void> {
  return isBackgroundPaused() ? new Promise((resolve) => waiters.push(resolve)) : Promise.resolve();
}

/** Runs the task once background work is allowed; null, without running it, when it is paused again by then. */
export async function runWhenBackgroundAllowed<T>(
  task: () => T | Promise<T>,
  _options?: { label?: string },
): Promise<T | null> {
  await waitUntilBackgroundAllowed();
  return isBackgroundPaused() ? null : task();
}
