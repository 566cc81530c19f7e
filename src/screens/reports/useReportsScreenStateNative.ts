/*
 * Joins the pieces behind the reports tab into one state object. The current business day and the
 * list of days feed the period choice, which says what to ask for; that question goes to the
 * loading hooks, and the answer sets the dates, totals and labels. Comparisons load beside it and
 * only for today's report. A period that can't be asked for yields a problem or an error instead
 * of figures.
 */
import { useIsFocused } from '@react-navigation/native';
import { useQueryClient } from '@tanstack/react-query';
import { useBusinessDay } from '@/domain/businessDay/useBusinessDay';
import { totalsOf } from '@/domain/reports/readDashboard';
import { formatBusinessDateLabel } from '@/domain/reports/reportDates';
import type { ReportPeriod } from '@/domain/reports/reportDownload';
import type { ReportDashboard, ReportTotals } from '@/domain/reports/types';
import { useRecentBusinessDays } from '@/domain/reports/useRecentBusinessDays';
import { useReportDashboard, useReportDashboardRange } from '@/domain/reports/useReportDashboard';
import type { MessageKey } from '@/i18n';
import { isYmd } from '@/utils/calendar';
import { useComparisons } from './useComparisons';
import { useCurrentDay } from './useCurrentDay';
import { usePeriodChoice } from './usePeriodChoice';
import type { ReportMode } from './verdict';

type BusinessDayNow = ReturnType<typeof useBusinessDay>;

/** All that the reports tab shows. While the tab isn't in view, nothing is loaded. */
export function useReportsScreenStateNative() {
  const isInView = useIsFocused();
  const day = useBusinessDay();
  const { businessDayEnabled, businessDate: storeBusinessDate } = day;
  const { todayYmdDevice, isDayUnreadable, readDay } = useCurrentDay(isInView);
  const days = useRecentBusinessDays({ enabled: isInView && businessDayEnabled });
  const choice = usePeriodChoice(day, days.data, todayYmdDevice);
  const { mode, asked, fields, selectedCustomDay } = choice;

  // Hooks must run in the same order at each render, so both reports are called each time. `asked`
  // holds a day or a range, never both, and `shown` picks the matching one.
  const asking = { enabled: isInView, isAwaited: true };
  const oneDay = useReportDashboard({ ...asked.day, ...asking });
  const range = useReportDashboardRange({ from: '', to: '', ...asked.range, ...asking });
  const shown = asked.range ? range : oneDay;
  // With nothing to ask for, figures from an earlier question must not show under the new choice.
  const dash = asked.range || asked.day ? shown.data : undefined;
  // Counts only while nothing can be asked for: today's report hangs on the business day, the
  // other modes on the list of days.
  const isUnknown = mode === 'today' ? isDayUnreadable : days.isError;

  // Stays off until today's report can be asked for. The null for calendar restaurants differs
  // from undefined, which means that the list is still loading.
  const comparisons = useComparisons({
    isToday: mode === 'today' && asked.day !== undefined,
    isInView,
    anchor: storeBusinessDate ?? todayYmdDevice,
    daysList: businessDayEnabled ? days.data : null,
  });

  const client = useQueryClient();
  // Never rejects; the caller learns of a failure from `isError`. `throwOnError` is needed for
  // that, as `refetchQueries` otherwise swallows failed loads.
  const refetch = () => {
    const newest = (subject: string) =>
      client.refetchQueries({ queryKey: [subject], type: 'active' }, { throwOnError: true });
    // Only reload what is shown. If the business day has changed, its report loads by itself.
    return Promise.all([readDay(), newest('reports'), newest('businessDays')]).then(
      () => ({ isError: false }),
      () => ({ isError: true }),
    );
  };

  // The loaded report's own date comes first, since it may differ from the tablet's. In "custom"
  // an empty date means that no business day is known, which blocks the download below.
  const dateOfDay = {
    today: dash?.businessDate || storeBusinessDate || todayYmdDevice,
    custom: businessDayEnabled
      ? (selectedCustomDay?.businessDate ?? storeBusinessDate ?? '')
      : fields.pickDateYmd,
  };
  // A single day is a period that starts and ends on the same date.
  const period: ReportPeriod =
    mode === 'range'
      ? { from: fields.rangeFrom, to: fields.rangeTo }
      : { from: dateOfDay[mode], to: dateOfDay[mode] };

  return {
    ...choice,
    businessDayEnabled,
    daysList: days.data ?? [],
    todayYmdDevice,
    dash,
    dashError: asked.day || asked.range ? shown.isError : isUnknown,
    summary: dash && (mode === 'today' ? withDayTotals(dash, day) : dash.summary),
    comparisons,
    refetch,
    /** The period of the loaded report; until there is one, the period that was asked for. */
    period,
    headerDateLabel: asked.problem || (mode === 'today' && !dash) ? '' : periodLabel(mode, period),
    /** Why no report can be downloaded; null if one can. */
    downloadProblem: asked.problem ?? (isYmd(period.from) ? null : NO_DAY),
    openRegisterSpansMidnight:
      mode === 'today' && businessDayEnabled && day.isOpen && storeBusinessDate !== todayYmdDevice,
    storeBusinessDate,
  };
}

/**
 * Declared below the hook that uses it, which works because the hook first runs after the module
 * has loaded.
 */
const NO_DAY: MessageKey = 'reportNoBizDayGate';

/**
 * Two dates joined by a dash for a range, one date otherwise.
 */
const periodLabel = (mode: ReportMode, { from, to }: ReportPeriod): string =>
  (mode === 'range' ? [from, to] : [from]).map(formatBusinessDateLabel).join(' – ');

/** The server's report can be a little behind. If it is still empty, take the totals of the open business day. */
function withDayTotals({ summary, businessDate }: ReportDashboard, day: BusinessDayNow): ReportTotals {
  // Before the day's totals are known they count as 0, and the report's summary stays.
  const { totalSales = 0, totalOrders = 0 } = day.dayTotals ?? {};
  const isEmpty = summary.totalRevenue === 0 && summary.orderCount === 0;
  // A report without a date passes as the open day's; one with another date must not receive these
  // totals.
  const isSameDay = day.isOpen && (!businessDate || businessDate === day.businessDate);
  // A report of 0 and 0 beside an open day with sales of 450 in 3 orders gives `totalsOf(450, 3)`.
  // As soon as the report has revenue or an order, its own summary wins.
  return isEmpty && isSameDay && (totalSales > 0 || totalOrders > 0)
    ? totalsOf(totalSales, totalOrders)
    : summary;
}

export type ReportsState = ReturnType<typeof useReportsScreenStateNative>;
