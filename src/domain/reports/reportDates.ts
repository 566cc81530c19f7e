import { isYmd } from '@/utils/calendar';
import { formatDate } from '@/utils/timeFormatter';

/** At noon no time zone moves the day. */
const format = (ymd: string | null | undefined, options: Intl.DateTimeFormatOptions): string =>
  ymd && isYmd(ymd) ? formatDate(new Date(`${ymd}T12:00:00`), 'en-IN', options) : '';

/** "5 Mar"; '' for what is no date. */
export const formatBusinessDateLabel = (ymd: string | null | undefined): string =>
  format(ymd, { day: 'numeric', month: 'short' });

/** "5 March 2026" */
export const formatReportLongDate = (ymd: string | null | undefined): string =>
  format(ymd, { day: 'numeric', month: 'long', year: 'numeric' });

/** "12 AM" for 0, "1 PM" for 13. */
export const formatHour = (hour: number): string => `${hour % 12 || 12} ${hour < 12 ? 'AM' : 'PM'}`;
