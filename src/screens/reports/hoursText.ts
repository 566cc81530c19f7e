import { formatHour } from '@/domain/reports/reportDates';
import type { HourSales } from '@/domain/reports/types';

/** "9 AM, 1 PM" */
export const hoursText = (rows: readonly HourSales[]): string =>
  rows.map(({ hour }) => formatHour(hour)).join(', ');
