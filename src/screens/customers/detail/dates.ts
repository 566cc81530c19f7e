/*
 * Formats timestamps as Indian English dates, and gives a dash when no date can be read from the
 * text.
 */
import { formatDate, parseTimestamp } from '@/utils/timeFormatter';

/**
 * The zone is fixed, whatever the device uses: 20:00 UTC on 4 March is already 5 March here.
 */
const day = { timeZone: 'Asia/Kolkata', day: 'numeric', month: 'short', year: 'numeric' } as const;

const write = (time: string, options: Intl.DateTimeFormatOptions): string => {
  const date = parseTimestamp(time);
  return date ? formatDate(date, 'en-IN', options) : '—';
};

/** "5 Mar 2025"; "—" for none. */
export const dateOf = (time: string): string => write(time, day);

/** "5 Mar 2025, 2:05 pm" */
export const momentOf = (time: string): string =>
  write(time, { ...day, hour: 'numeric', minute: '2-digit', hour12: true });
