import { activateKeepAwakeAsync, deactivateKeepAwake } from 'expo-keep-awake';
import { appState } from './appState';
import type { ScreenLight } from './types';

const TAG = 'tavolex-board';

let lastStep: Promise<void> = Promise.resolve();

/**
 * One step after another, or the light could be given back before it was taken. If the device refuses, the screen goes dark
 * as usual.
 */
function next(step: (tag: string) => Promise<void>): void {
  lastStep = lastStep.then(() => step(TAG)).catch(() => {});
}

export const screenLight: ScreenLight = {
  keepOn() {
    next(activateKeepAwakeAsync);
    // The light belongs to the window. When the app comes back, Android may have made a new window, and a browser has taken
    // the light from the hidden page.
    const stopWatching = appState.subscribe((state) => {
      if (state !== 'active') return;
      next(deactivateKeepAwake);
      next(activateKeepAwakeAsync);
    });
    return () => {
      stopWatching();
      next(deactivateKeepAwake);
    };
  },
};
