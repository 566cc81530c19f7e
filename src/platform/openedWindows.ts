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

/** How many windows have opened so far. A dialog must lie above all of them, so it opens anew when this number changes. */
export const useOpenedWindows = () => useSyncExternalStore(watch, () => count);
