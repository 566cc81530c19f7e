/*
 * Puts off work until the app is idle or the next frame is drawn, and returns a handle that
 * cancels it.
 */
import type { Schedule } from './types';

/**
 * Passed as the idle timeout, so a busy app can't put the work off indefinitely.
 */
const LONGEST_WAIT_MS = 500;

/** React Native has both functions, but its types don't. */
const idle = globalThis as unknown as {
  requestIdleCallback(work: () => void, options: { timeout: number }): number;
  cancelIdleCallback(id: number): void;
};

export const schedule: Schedule = {
  afterInteractions(work) {
    const id = idle.requestIdleCallback(() => work(), { timeout: LONGEST_WAIT_MS });
    return { cancel: () => idle.cancelIdleCallback(id) };
  },
  nextFrame(work) {
    const id = requestAnimationFrame(() => work());
    return { cancel: () => cancelAnimationFrame(id) };
  },
};
