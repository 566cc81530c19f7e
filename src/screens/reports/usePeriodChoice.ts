import { useState } from 'react';
import type { useBusinessDay } from '@/domain/businessDay/useBusinessDay';
import type { ReportPeriod } from '@/domain/reports/reportDownload';
import type { ListedDay } from '@/domain/reports/useRecentBusinessDays';
import type { ReportedDay } from '@/domain/reports/useReportDashboard';
import type { MessageKey } from '@/i18n';
import { addDaysYmd, isYmd } from '@/utils/calendar';
import type { ReportMode } from './verdict';

/** The day or range to ask for. Both are missing until the business day, or the list of days, is loaded. */
interface Asked {
  day?: ReportedDay;
  range?: ReportPeriod;
  /** Why no report can be asked for, as the key of a message. */
  problem?: MessageKey;
}

export interface PeriodFields {
  pickDateYmd: string;
  rangeFrom: string;
  rangeTo: string;
}

/** The period that the user has chosen. Fields that he hasn't touched follow the calendar and the newest business day. */
export function usePeriodChoice(
  day: ReturnType<typeof useBusinessDay>,
  daysList: readonly ListedDay[] | undefined,
  todayYmdDevice: string,
) {
  const [mode, setMode] = useState<ReportMode>('today');
  const [customDayId, setCustomDayId] = useState<string | null>(null);
  const [typed, setTyped] = useState<Partial<PeriodFields>>({});
  const { businessDate, businessDayId, isOpen } = day;

  const fields: PeriodFields = {
    pickDateYmd: businessDate ?? todayYmdDevice,
    rangeFrom: addDaysYmd(todayYmdDevice, -6),
    rangeTo: todayYmdDevice,
    ...typed,
  };
  const selectedCustomDay = daysList?.find(({ id }) => id === customDayId) ?? daysList?.[0];

  const ask = {
    today(): Asked {
      if (day.currentDayStatus === 'loading') return {};
      if (isOpen && businessDayId) return { day: { businessDayId } };
      return { day: { scope: isOpen ? 'current' : 'today', scopeDate: todayYmdDevice } };
    },
    custom(): Asked {
      if (!day.businessDayEnabled) {
        const { pickDateYmd } = fields;
        return isYmd(pickDateYmd)
          ? { day: { businessDate: pickDateYmd } }
          : { problem: 'reportDatesIncomplete' };
      }
      const chosenId = selectedCustomDay?.id ?? businessDayId;
      if (chosenId) return { day: { businessDayId: chosenId } };
      return daysList ? { problem: 'reportNoBizDayGate' } : {};
    },
    range(): Asked {
      const { rangeFrom: from, rangeTo: to } = fields;
      if (!isYmd(from) || !isYmd(to)) return { problem: 'reportDatesIncomplete' };
      return from > to ? { problem: 'reportAdjustRangeHint' } : { range: { from, to } };
    },
  };

  return {
    mode,
    /** Each time "One day" is chosen, it starts with the newest day. */
    setMode(next: ReportMode) {
      setMode(next);
      if (next !== 'custom') return;
      setCustomDayId(null);
      setTyped(({ pickDateYmd: _, ...range }) => range);
    },
    selectedCustomDay,
    setCustomDayId,
    fields,
    setField: (field: keyof PeriodFields, text: string) =>
      setTyped((others) => ({ ...others, [field]: text.trim() })),
    asked: ask[mode](),
  };
}
