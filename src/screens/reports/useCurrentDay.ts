import { useEffect, useState } from 'react';
import { useEachVisit } from '@/components/useEachVisit';
import { useBusinessDayStore } from '@/domain/businessDay/businessDayStore';
import { localYmd } from '@/utils/calendar';

/** Whether the server has told which day it is. Looking at reports opens none. */
async function readCurrentDay(): Promise<boolean> {
  await useBusinessDayStore.getState().fetchCurrentDay({ ensure: false });
  return useBusinessDayStore.getState().currentDayStatus !== 'loading';
}

/** Reads the trading day anew whenever somebody comes to look, and when another date begins meanwhile. */
export function useCurrentDay(isInView: boolean) {
  const [todayYmdDevice, setToday] = useState(() => localYmd());
  useEffect(() => {
    if (!isInView) return undefined;
    const look = () => setToday(localYmd());
    look();
    const timer = setInterval(look, 30_000);
    return () => clearInterval(timer);
  }, [isInView]);

  const [isDayUnreadable, setUnreadable] = useState(false);
  const readDay = async () => {
    setUnreadable(false);
    setUnreadable(!(await readCurrentDay()));
  };
  useEachVisit(readDay, todayYmdDevice);
  return { todayYmdDevice, isDayUnreadable, readDay };
}
