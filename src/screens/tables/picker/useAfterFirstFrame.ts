import { useEffect, useState } from 'react';
import { schedule } from '@/platform/schedule';

/** False for the first frame, so that slow work can wait until the known tables are on the screen. */
export function useAfterFirstFrame(): boolean {
  const [isLater, setLater] = useState(false);
  useEffect(() => {
    const frame = schedule.nextFrame(() => setLater(true));
    return () => frame.cancel();
  }, []);
  return isLater;
}
