import { newId } from '../core/store';
import { isoTime, localDate } from '../core/time';
import type { World } from '../core/world';
import type { Restaurant } from '../restaurant/types';
import type { Table } from '../tables/types';
import { runningNumbers, takeBillNumber } from './numbers';
import { blankOrder } from './record';
import type { Order, OrderTableRef, OrderType } from './types';

export const tableRef = ({ _id, tableNumber, name }: Table): OrderTableRef => ({ _id, tableNumber, name });

/** The trading day that an order made now belongs to. */
function dayOfOrder(world: World, restaurant: Restaurant, atMs: number) {
  const day = world.businessDays.all(restaurant._id).find((one) => one.status === 'open');
  return restaurant.settings.businessDayEnabled && day
    ? { businessDayId: day._id, businessDate: day.businessDate }
    : { businessDayId: null, businessDate: localDate(atMs) };
}

/** The bill of these is printed when the order is made; the others get its number when they are paid. */
const typesBilledAtOnce: OrderType[] = ['counter', 'takeaway', 'pre-order'];

interface Start {
  orderType: OrderType;
  createdAtMs: number;
  isPaid: boolean;
  /** Called out at the counter when the food is ready. */
  hasToken?: boolean;
}

/** A new order with everything that the server gives it; it isn't stored yet. */
export function newRecord(world: World, restaurant: Restaurant, start: Start): Order {
  const { orderType, createdAtMs, isPaid, hasToken = false } = start;
  const day = dayOfOrder(world, restaurant, createdAtMs);
  const numbers = runningNumbers(world, restaurant, day.businessDate);
  const isBilled = isPaid || typesBilledAtOnce.includes(orderType);
  return {
    ...blankOrder(),
    _id: newId(),
    restaurantId: restaurant._id,
    createdAt: isoTime(createdAtMs),
    updatedAt: isoTime(world.now()),
    ...day,
    ...numbers,
    tokenNumber: hasToken ? numbers.tokenNumber : null,
    billNumber: isBilled ? takeBillNumber(world, restaurant, createdAtMs) : null,
    billNumberFromRead: world.options.billNumberAfterReads,
    ...(world.options.billPrintTokens && { billPrintToken: newId().slice(-4) }),
    orderType,
    paymentStatus: isPaid ? 'paid' : 'pending',
  };
}
