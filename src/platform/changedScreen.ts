import { useSyncExternalStore } from 'react';
import { DOUBLE_TAP_MS } from './secondTap';

/*
 * A dialog goes with the first tap on its button, and a page comes with it. The second tap of a double tap would press
 * whatever lies there by then.
 */

let timer: ReturnType<typeof setTimeout> | undefined;
const watchers = new Set<() => void>();

function setTimer(next: typeof timer): void {
  clearTimeout(timer);
  timer = next;
  for (const watcher of watchers) watcher();
}

/** Something else lies under the finger now. */
export const noteChangedScreen = (): void => setTimer(setTimeout(() => setTimer(undefined), DOUBLE_TAP_MS));

const watch = (watcher: () => void) => {
  watchers.add(watcher);
  return () => void watchers.delete(watcher);
};

/** While it is true nothing takes a press: neither the page nor the windows above it. */
export const useJustChangedScreen = () => useSyncExternalStore(watch, () => timer !== undefined);
