import { useSyncExternalStore } from 'react';
import { currentRest, watchRest } from './secondTap';

/** Whether buttons look pale, for none takes a tap. */
export const useRests = (): boolean => useSyncExternalStore(watchRest, () => currentRest().isShown);
