/*
 * Turns the paid orders of a restaurant, without the cancelled ones, into flat sales for reports.
 * The moment of payment is looked up among the business days, then among the shifts of the day
 * found, so a sale without a day has no shift either.
 */
import { localDate } from '../core/time';
import type { World } from '../core/world';
import { isPaid } from '../orders/rules';
import type { Sale } from './dashboard';

/** Money counts when it came in: on the trading day that was open then, else on the calendar's. */
export function salesOf(world: World, restaurantId: string): Sale[] {
  const { businessDayEnabled } = world.restaurants.get(restaurantId, restaurantId).settings;
  const days = businessDayEnabled ? world.businessDays.all(restaurantId) : [];
  return world.orders
    .all(restaurantId)
    .filter((order) => isPaid(order) && order.status !== 'cancelled')
    .map((order) => {
      const at = order.payment?.at ?? order.createdAt;
      // The start belongs to the span and the end does not: a payment at the very moment of
      // closing is outside. Null means still open.
      const isWithin = (from: string, to: string | null) => from <= at && (to === null || at < to);
      const day = days.find(({ openedAt, closedAt }) => isWithin(openedAt, closedAt));
      const shift = day?.shifts.find(({ startedAt, endedAt }) => isWithin(startedAt, endedAt));
      return {
        atMs: Date.parse(at),
        businessDate: day?.businessDate ?? localDate(Date.parse(at)),
        shift: shift && { _id: shift._id, label: shift.label },
        method: order.paymentMethod ?? 'unknown',
        amount: order.totalAmount,
        lines: order.items.map(({ snapshotName: name, quantity, price }) => ({ name, quantity, price })),
      };
    });
}
