import { useSyncExternalStore } from 'react';

/* Windows lie above each other in the order in which they have opened, whoever draws them. */

let count = 0;
const watchers = new Set<() => void>();

export function noteOpenedWindow(): void {
  count += 1;
  for (const watcher of watchers) watcher();
}

const watch = (watcher: () => void) => {
  watchers.add(watcher);
  return () => void watchers.delete(watcher);
};

/** How many have opened so far. What must lie above them all opens anew when it changes. */
export const useOpenedWindows = () => useSyncExternalStore(watch, () => count);
