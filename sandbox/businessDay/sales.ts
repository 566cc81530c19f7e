import { round2 } from '@/utils/money';
import { localDate } from '../core/time';
import type { World } from '../core/world';
import { isSold } from '../orders/rules';
import type { Shift } from './types';

/** One paid order, as everything that speaks of takings sees it. */
export interface Sale {
  atMs: number;
  businessDayId: string | null;
  businessDate: string;
  shift?: Pick<Shift, '_id' | 'label'>;
  method: string;
  amount: number;
  lines: { name: string; quantity: number; price: number }[];
}

/**
 * Money counts when it came in: on the trading day that was open then, else on the calendar's. The order itself stays
 * filed under the day on which it was made.
 */
export function salesOf(world: World, restaurantId: string): Sale[] {
  const { businessDayEnabled } = world.restaurants.get(restaurantId, restaurantId).settings;
  const days = businessDayEnabled ? world.businessDays.all(restaurantId) : [];
  return world.orders
    .all(restaurantId)
    .filter(isSold)
    .map((order) => {
      const at = order.payment?.at ?? order.createdAt;
      const date = localDate(at);
      const isWithin = (from: string, to: string | null) => from <= at && (to === null || at < to);
      const day =
        days.find(({ openedAt, closedAt }) => isWithin(openedAt, closedAt)) ??
        days.find(({ businessDate }) => businessDate === date);
      return {
        atMs: Date.parse(at),
        businessDayId: day?._id ?? null,
        businessDate: day?.businessDate ?? date,
        shift: day?.shifts.find(({ startedAt, endedAt }) => isWithin(startedAt, endedAt)),
        method: order.paymentMethod ?? 'unknown',
        amount: order.totalAmount,
        lines: order.items.map(({ snapshotName: name, quantity, price }) => ({ name, quantity, price })),
      };
    });
}

export const sumOf = (sales: Pick<Sale, 'amount'>[]): number =>
  round2(sales.reduce((sum, { amount }) => sum + amount, 0));

export const totalsOf = (sales: Sale[]) => ({ totalSales: sumOf(sales), totalOrders: sales.length });
