import { create } from 'zustand';

/* Windows lie above each other in the order in which they have opened, whoever draws them. */

/** How many windows have opened so far. A dialog must lie above all of them, so it opens anew when this number changes. */
export const useOpenedWindows = create(() => 0);

export const noteOpenedWindow = (): void => useOpenedWindows.setState((count) => count + 1);
