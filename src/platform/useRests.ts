import { useSyncExternalStore } from 'react';
import { currentRest, watchRest } from './secondTap';

/** Whether buttons look pale because taps are ignored for a moment. */
export const useRests = (): boolean => useSyncExternalStore(watchRest, () => currentRest().isShown);
