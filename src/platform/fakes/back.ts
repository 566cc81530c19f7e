/*
 * Plays the device's Back button for tests.
 */
import { sandbox } from '../sandbox';
import type { Back } from '../types';

const listeners = new Set<() => boolean>();

/** `sandbox.set('back.press', true)` presses the device's Back button. */
sandbox.watch('back.press', () => {
  // Newest listener first; one that returns true has handled the press, and older ones aren't
  // asked.
  for (const listener of [...listeners].reverse()) if (listener()) return;
});

export const back: Back = {
  onBack(listener) {
    const registration = () => listener();
    listeners.add(registration);
    return () => void listeners.delete(registration);
  },
};
