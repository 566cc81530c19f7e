/*
 * Shows a time as short words and renews them by a timer, on the server's clock.
 */
import { useEffect, useState } from 'react';
import { timeWords, useTranslation } from '@/i18n';
import { serverNow } from '@/server/session/serverClock';
import { formatCompact, getRelativeUpdateInterval } from '@/utils/timeFormatter';

/** "5m ago"; it counts on by itself. */
export function TimeAgo({ time }: { time: string | undefined }) {
  const { language } = useTranslation();
  const [now, setNow] = useState(serverNow);
  // Worked out anew at each tick. The timer restarts only when the wait itself changes, as it may
  // when the time grows older.
  const waitMs = getRelativeUpdateInterval(time, now);
  useEffect(() => {
    const timer = setInterval(() => setNow(serverNow()), waitMs);
    return () => clearInterval(timer);
  }, [waitMs]);
  return <>{formatCompact(time, { now, strings: timeWords[language] })}</>;
}
