import { useEffect, useState } from 'react';
import { schedule } from '@/platform/schedule';

/** The tables that are known show at once; what takes time and can wait comes after them. */
export function useAfterFirstFrame(): boolean {
  const [isLater, setLater] = useState(false);
  useEffect(() => {
    const frame = schedule.nextFrame(() => setLater(true));
    return () => frame.cancel();
  }, []);
  return isLater;
}
