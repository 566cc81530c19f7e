/*
 * Runs delayed work on plain timers, which `cancel` clears if they haven't fired yet.
 */
import type { Schedule } from '../types';

const after = (delayMs: number, work: () => void) => {
  const timer = setTimeout(work, delayMs);
  return { cancel: () => clearTimeout(timer) };
};

export const schedule: Schedule = {
  afterInteractions: (work) => after(0, work),
  nextFrame: (work) => after(16, work),
};
