import { activateKeepAwakeAsync, deactivateKeepAwake } from 'expo-keep-awake';
import { appState } from './appState';
import type { ScreenLight } from './types';

const TAG = 'tavolex-board';

let lastStep: Promise<void> = Promise.resolve();

/** One after another: the light can't be given back before it was taken. A device that refuses it goes dark as ever. */
function next(step: (tag: string) => Promise<void>): void {
  lastStep = lastStep.then(() => step(TAG)).catch(() => {});
}

export const screenLight: ScreenLight = {
  keepOn() {
    next(activateKeepAwakeAsync);
    // The light belongs to the window: Android may have made a new one meanwhile, and browsers take it from hidden pages.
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
