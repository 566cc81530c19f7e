import { hourMs, localDate, minuteMs } from '../core/time';
import type { World } from '../core/world';
import { round2 } from '../orders/money';
import { isPaid } from '../orders/rules';
import type { BusinessDay, Shift } from './types';

/** A closed day can be opened again for this long. */
const reopenMs = 2 * hourMs;

/** The days with the newest first. */
export const newestDays = (world: World, restaurantId: string): BusinessDay[] =>
  world.businessDays
    .all(restaurantId)
    .sort((one, other) => other.businessDate.localeCompare(one.businessDate));

export interface Sales {
  totalSales: number;
  totalOrders: number;
}

/** Paid, not cancelled orders of a day, or of a shift of it. */
export function salesOf(world: World, restaurantId: string, businessDate: string, shift?: Shift): Sales {
  const orders = world.orders
    .all(restaurantId)
    .filter(
      (order) =>
        order.businessDate === businessDate &&
        isPaid(order) &&
        order.status !== 'cancelled' &&
        (!shift || order.createdAt >= shift.startedAt),
    );
  return {
    totalSales: round2(orders.reduce((sum, { totalAmount }) => sum + totalAmount, 0)),
    totalOrders: orders.length,
  };
}

const shiftView = ({ _id, label, startedAt }: Shift) => ({ _id, label, startedAt });

/** What is open now, with its takings. Looking never opens, closes or rolls over a day. */
export function currentDay(world: World, restaurantId: string, isEnabled: boolean) {
  const now = world.now();
  if (!isEnabled) {
    const businessDate = localDate(now);
    const sales = salesOf(world, restaurantId, businessDate);
    return {
      status: 'open',
      // Without an id: there is no record that could be asked for.
      data: { _id: null, businessDate, status: 'open' },
      shift: { _id: businessDate, label: 'Day', startedAt: null },
      shiftTotals: sales,
      dayTotals: sales,
      businessDayEnabled: false,
    };
  }
  const days = newestDays(world, restaurantId);
  const day = days.find(({ status }) => status === 'open');
  if (day) {
    const { _id, businessDate, status, openedAt, openedBy, notes } = day;
    const shift = day.shifts.at(-1);
    return {
      status: 'open',
      data: { _id, businessDate, status, openedAt, openedBy, notes },
      shift: shift ? shiftView(shift) : null,
      shiftTotals: salesOf(world, restaurantId, businessDate, shift),
      dayTotals: salesOf(world, restaurantId, businessDate),
      businessDayEnabled: true,
    };
  }
  const [last] = days;
  const sinceCloseMs = last?.closedAt ? now - Date.parse(last.closedAt) : null;
  return {
    status: 'closed',
    data: null,
    businessDayEnabled: true,
    needsDayDecision: true,
    lastClosedBusinessDay: last
      ? { _id: last._id, businessDate: last.businessDate, closedAt: last.closedAt }
      : null,
    reopenEligible: sinceCloseMs !== null && sinceCloseMs < reopenMs,
    minutesSinceClose: sinceCloseMs === null ? null : Math.floor(sinceCloseMs / minuteMs),
  };
}
