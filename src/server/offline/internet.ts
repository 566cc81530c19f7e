import { getIsOnlineCached } from './network';
import { useIsOnline } from './useIsOnline';

/**
 * Whether the server can be reached, as far as this device knows: behind a living Wi-Fi the internet may be down. Only for
 * what tells people. Whatever sends tries all the same.
 */
export const hasInternet = (): boolean => getIsOnlineCached();

export const useHasInternet = (): boolean => useIsOnline();
