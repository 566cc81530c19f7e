import { personRef } from '../accounts/people';
import type { User } from '../accounts/types';
import { newId } from '../core/store';
import { compareTimes, hourMs, isoTime, localDate, localMoment, minuteMs } from '../core/time';
import type { World } from '../core/world';
import type { Restaurant } from '../restaurant/types';
import { salesOf, totalsOf } from './sales';
import type { BusinessDay } from './types';

/** A closed day can be opened again for this long. */
const reopenMs = 2 * hourMs;

export const newestDays = (world: World, restaurantId: string): BusinessDay[] =>
  world.businessDays
    .all(restaurantId)
    .sort((one, other) => compareTimes(other.businessDate, one.businessDate));

/** Without business days the calendar's date is open all day. It has no id: there is no record to ask for. */
function calendarDay(nowMs: number) {
  const businessDate = localDate(nowMs);
  const openedAt = isoTime(localMoment(businessDate));
  const shift = { _id: businessDate, label: 'Day', startedAt: openedAt };
  return { _id: null, businessDate, status: 'open', openedAt, openedBy: null, notes: '', shifts: [shift] };
}

/**
 * Opens today's business day for somebody who is about to send an order, or took money at `atMs`: money of an earlier day
 * opens none. If today's day was closed, it stays closed, since each date has one day only.
 */
export function openTodaysDay(
  world: World,
  { _id: restaurantId, settings }: Restaurant,
  user: User,
  atMs = world.now(),
): void {
  const days = newestDays(world, restaurantId);
  const openedAt = isoTime(atMs);
  const businessDate = localDate(openedAt);
  const isOpenOrUsed = days.some((day) => day.status === 'open' || day.businessDate === businessDate);
  // After midnight, today's first money may still be that of yesterday's day.
  const isEarlier =
    businessDate !== localDate(world.now()) ||
    days.some(({ closedAt }) => closedAt !== null && openedAt < closedAt);
  if (!settings.businessDayEnabled || isOpenOrUsed || isEarlier) return;
  world.businessDays.insert({
    restaurantId,
    businessDate,
    status: 'open',
    openedAt,
    openedBy: personRef(user),
    closedAt: null,
    notes: '',
    shifts: [{ _id: newId(), label: 'Shift 1', startedAt: openedAt, endedAt: null }],
  });
}

/** What is open now, with its takings. Looking never opens, closes or rolls over a day. */
export function currentDay(world: World, { _id: restaurantId, settings }: Restaurant) {
  const { businessDayEnabled } = settings;
  const now = world.now();
  const days = newestDays(world, restaurantId);
  const day = businessDayEnabled ? days.find(({ status }) => status === 'open') : calendarDay(now);
  if (day) {
    const { _id, businessDate, status, openedAt, openedBy, notes } = day;
    const shift = day.shifts.at(-1);
    const sales = salesOf(world, restaurantId).filter((sale) => sale.businessDate === businessDate);
    const shiftStartMs = Date.parse(shift?.startedAt ?? openedAt);
    return {
      status: 'open',
      data: { _id, businessDate, status, openedAt, openedBy, notes },
      shift: shift ? { _id: shift._id, label: shift.label, startedAt: shift.startedAt } : null,
      shiftTotals: totalsOf(sales.filter(({ atMs }) => atMs >= shiftStartMs)),
      dayTotals: totalsOf(sales),
      businessDayEnabled,
    };
  }
  const [last] = days;
  const sinceCloseMs = last?.closedAt ? now - Date.parse(last.closedAt) : null;
  return {
    status: 'closed',
    data: null,
    businessDayEnabled,
    needsDayDecision: true,
    lastClosedBusinessDay: last
      ? { _id: last._id, businessDate: last.businessDate, closedAt: last.closedAt }
      : null,
    reopenEligible: sinceCloseMs !== null && sinceCloseMs < reopenMs,
    minutesSinceClose: sinceCloseMs === null ? null : Math.floor(sinceCloseMs / minuteMs),
  };
}
