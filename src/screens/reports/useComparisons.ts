import type { ListedDay } from '@/domain/reports/useRecentBusinessDays';
import { useReportDashboard, useReportDashboardRange } from '@/domain/reports/useReportDashboard';
import { addDaysYmd } from '@/utils/calendar';
import type { Baseline } from './verdict';

interface Options {
  /** Only today's report is compared with other days. */
  isToday: boolean;
  isInView: boolean;
  /** The date of today's report. */
  anchor: string;
  /** The business days. Null if the restaurant goes by the calendar, undefined until it is known. */
  daysList: readonly ListedDay[] | null | undefined;
}

export interface Comparisons {
  isOn: boolean;
  /** False if there was no day before today. True while that isn't known yet. */
  hasYesterday: boolean;
  baseline: Baseline;
}

/** The figures of the day before today and of the week before it. */
export function useComparisons({ isToday, isInView, anchor, daysList }: Options): Comparisons {
  const enabled = isToday && isInView;
  const listedBefore = newestBefore(anchor, daysList ?? []);
  const previousDay = useReportDashboard({
    ...(daysList === null ? { businessDate: addDaysYmd(anchor, -1) } : { businessDayId: listedBefore?.id }),
    enabled,
  });
  const week = useReportDashboardRange({ from: addDaysYmd(anchor, -7), to: addDaysYmd(anchor, -1), enabled });
  if (!isToday) return { isOn: false, hasYesterday: false, baseline: {} };
  return {
    isOn: true,
    hasYesterday: !daysList || listedBefore !== undefined,
    baseline: {
      previousDay: previousDay.data?.summary,
      trail: week.data && { ...week.data.summary, days: week.data.calendarDaysInRange || 7 },
    },
  };
}

/** Days come with the newest first. Until today's is opened, the one before it is the first in the list, later the second. */
export const newestBefore = (date: string, days: readonly ListedDay[]): ListedDay | undefined =>
  days.find(({ businessDate }) => businessDate < date);
