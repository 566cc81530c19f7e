import type { ListedDay } from '@/domain/reports/useRecentBusinessDays';
import { useReportDashboard, useReportDashboardRange } from '@/domain/reports/useReportDashboard';
import { addDaysYmd } from '@/utils/calendar';
import type { Baseline } from './verdict';

interface Options {
  /** Today's report is shown: no other is compared. */
  isToday: boolean;
  isInView: boolean;
  /** The date of today's report. */
  anchor: string;
  /** Null where days follow the calendar, undefined until they are known. */
  daysList: readonly ListedDay[] | null | undefined;
}

export interface Comparisons {
  isOn: boolean;
  /** False once it is known that there was no day before. */
  hasYesterday: boolean;
  baseline: Baseline;
}

/** The day before today and the week before it. */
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

/** In the morning, before the day is opened, the newest listed day is yesterday's. */
export const newestBefore = (date: string, days: readonly ListedDay[]): ListedDay | undefined =>
  days
    .filter(({ businessDate }) => businessDate < date)
    .reduce<ListedDay | undefined>(
      (newest, day) => (newest && newest.businessDate >= day.businessDate ? newest : day),
      undefined,
    );
