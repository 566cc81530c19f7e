import { type QueryFunctionContext, useQuery } from '@tanstack/react-query';
import { shortAtFirst } from '@/server/cache/firstTry';
import { isYmd } from '@/utils/calendar';
import { reportAPI } from './api';
import { readDashboard } from './readDashboard';

/** Whoever shows a report says when it is asked for anew; what is known stays until then. */
const figures = { staleTime: 0, refetchOnWindowFocus: false } as const;

export interface ReportedDay {
  businessDayId?: string | null;
  businessDate?: string | null;
  /** "current": the open business day. "today": the calendar's. */
  scope?: 'current' | 'today';
  /** The date that `scope` speaks of: yesterday's report is none of today. */
  scopeDate?: string;
}

interface Asking {
  enabled?: boolean;
  /** Somebody has tapped for it. What is only compared with it waits for its turn. */
  isAwaited?: boolean;
}

/** A tapped report goes before all lists. Whoever taps on leaves it, and it gives its line back. */
const asAsked = (context: QueryFunctionContext, isAwaited = false) => ({
  ...shortAtFirst(context),
  ...(isAwaited && { __goesAtOnce: true, signal: context.signal }),
});

export function useReportDashboard(day: ReportedDay & Asking) {
  const { businessDayId, businessDate, scope, scopeDate, enabled = true, isAwaited } = day;
  return useQuery({
    ...figures,
    queryKey: ['reports', 'dashboard', businessDayId, businessDate, scope, scopeDate],
    queryFn: async (context) => {
      const asked = { businessDayId: businessDayId || undefined, businessDate: businessDate || undefined };
      const params = { ...asked, scope, cacheBust: Date.now() };
      const { data } = await reportAPI.getDashboard(params, asAsked(context, isAwaited));
      return readDashboard(data);
    },
    enabled: enabled && Boolean(businessDayId || businessDate || scope),
  });
}

/** The sales from one day to another, both included. Dates that don't make a range are not asked for. */
export function useReportDashboardRange({
  from,
  to,
  enabled = true,
  isAwaited,
}: Asking & { from: string; to: string }) {
  return useQuery({
    ...figures,
    queryKey: ['reports', 'dashboard-range', from, to],
    queryFn: async (context) => {
      const params = { from, to, cacheBust: Date.now() };
      const { data } = await reportAPI.getDashboardRange(params, asAsked(context, isAwaited));
      return readDashboard(data);
    },
    enabled: enabled && isYmd(from) && isYmd(to) && from <= to,
  });
}
