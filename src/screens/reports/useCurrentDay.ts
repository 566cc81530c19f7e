import { useEffect, useState } from 'react';
import { useEachVisit } from '@/components/useEachVisit';
import { useBusinessDayStore } from '@/domain/businessDay/businessDayStore';
import { serverNow } from '@/server/session/serverClock';
import { localYmd } from '@/utils/calendar';

/** Takings are dated by the server's clock, and a tablet's own may show another day. */
const today = () => localYmd(new Date(serverNow()));

/**
 * Asks the server for the current business day. True if it has answered. Without `ensure: false` the question would
 * open a new day, which looking at reports mustn't do.
 */
async function readCurrentDay(): Promise<boolean> {
  await useBusinessDayStore.getState().fetchCurrentDay({ ensure: false });
  return useBusinessDayStore.getState().currentDayStatus !== 'loading';
}

/** The current business day, read again at each visit and when the date changes. */
export function useCurrentDay(isInView: boolean) {
  const [todayYmdDevice, setToday] = useState(today);
  useEffect(() => {
    if (!isInView) return undefined;
    const look = () => setToday(today());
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
