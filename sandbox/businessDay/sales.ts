import { round2 } from '@/utils/money';
import { localDate } from '../core/time';
import type { World } from '../core/world';
import type { Dish } from '../menu/types';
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
  lines: { name: string; nameHi: string; quantity: number; price: number }[];
}

/** The dish as sold: "Butter Chicken (Half)" keeps its size. */
function hindiName(dish: Dish | undefined, soldAs: string): string {
  if (!dish?.nameHi) return '';
  return soldAs.startsWith(dish.name) ? dish.nameHi + soldAs.slice(dish.name.length) : dish.nameHi;
}

/**
 * Money counts on the trading day that was open when it came in, else on the calendar's date. The order itself stays filed
 * under the day on which it was made.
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
        lines: order.items.map((line) => ({
          name: line.snapshotName,
          nameHi: hindiName(world.dishes.find(restaurantId, line.menuItem._id), line.snapshotName),
          quantity: line.quantity,
          price: line.price,
        })),
      };
    });
}

export const sumOf = (sales: Pick<Sale, 'amount'>[]): number =>
  round2(sales.reduce((sum, { amount }) => sum + amount, 0));

export const totalsOf = (sales: Sale[]) => ({ totalSales: sumOf(sales), totalOrders: sales.length });
