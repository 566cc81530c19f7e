import { useEffect, useState } from 'react';
import { network } from '@/platform/network';
import { getIsOnlineCached, isNetStateOnline } from './network';

/** Whether the device has a network; an unknown one counts. */
export function useIsOnline(): boolean {
  const [isOnline, setIsOnline] = useState(getIsOnlineCached);
  useEffect(() => network.subscribe((state) => setIsOnline(isNetStateOnline(state))), []);
  return isOnline;
}
