import { useShallow } from 'zustand/react/shallow';
import { useBusinessDayStore } from './businessDayStore';

type Day = ReturnType<typeof useBusinessDayStore.getState>;

export const isDayReady = ({
  currentDayStatus,
  businessDay,
  businessDate,
}: Pick<Day, 'currentDayStatus' | 'businessDay' | 'businessDate'>): boolean =>
  currentDayStatus === 'open' && !!(businessDay?._id || businessDate);

/** The restaurant's trading day as screens and order lists need it. */
export function useBusinessDay() {
  const day = useBusinessDayStore(
    useShallow((state) => ({
      businessDate: state.businessDate,
      businessDay: state.businessDay,
      currentShift: state.currentShift,
      shiftTotals: state.shiftTotals,
      dayTotals: state.dayTotals,
      currentDayStatus: state.currentDayStatus,
      needsDayDecision: state.needsDayDecision,
      businessDayEnabled: state.businessDayEnabled,
    })),
  );
  const businessDayId = day.businessDay?._id ?? null;
  const isOpen = day.currentDayStatus === 'open';
  return { ...day, businessDayId, isOpen, isReady: isDayReady(day) };
}
