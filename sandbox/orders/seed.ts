import { mainRestaurantId, otherRestaurantId, partId } from '../core/seeding';
import { addDays, dayMs, hourMs, isoTime, localDate, localMoment, minuteMs } from '../core/time';
import type { World } from '../core/world';
import { placedByGuest, type Sample, sampleLines, sampleOrder } from './samples';
import { accept, addGuestLines, advance, cancel } from './transitions';
import type { Order, OrderType, PaymentMethod } from './types';

/** Names and phone numbers of the sample's customers, in the order of their numbers. */
export const regulars: [name: string, phone: string][] = [
  ['Asha Kelkar', '9000000301'],
  ['Rohit Bhide', '9000000302'],
  ['Deshmukh', '9000000303'],
  ['Saffron Loom Pvt Ltd', '9000000304'],
  ['Neha Quadros', '9000000305'],
  ['Vikram Oak', '9000000306'],
  ['Pallavi Joglekar', '9000000307'],
  ['Samar Gill', '9000000308'],
  ['Uma Chitre', '9000000309'],
];

const regular = (number: number): Partial<Order> => {
  const [customerName, customerPhone] = regulars[number - 1]!;
  return { customerName, customerPhone };
};

const historyDays = 20;
const firstHistoryNumber = 701;
/** Half the sales at the counter, a third at tables, the rest takeaway. */
const typeCycle: OrderType[] = ['counter', 'dine-in', 'counter', 'takeaway', 'counter', 'dine-in'];
/** All but the two that can't be sold. */
const soldDishes = Array.from({ length: 30 }, (_, index) => index + 1).filter(
  (dish) => dish !== 4 && dish !== 25,
);

/** Of 20 orders 9 are paid in cash, 9 by UPI and 2 by card. */
function methodOf(number: number): PaymentMethod {
  const place = (number * 7) % 20;
  if (place < 9) return 'cash';
  return place < 18 ? 'upi' : 'card';
}

/** The paid orders of the days before today. */
function* history(world: World, random: () => number): Generator<Order> {
  const upTo = (count: number) => Math.floor(random() * count);
  const today = localDate(world.now());
  const restaurantId = mainRestaurantId;
  let number = firstHistoryNumber;
  for (let daysAgo = historyDays; daysAgo > 0; daysAgo -= 1) {
    const count = 14 + (daysAgo % 7);
    const firstMs = localMoment(addDays(today, -daysAgo), '11:00');
    for (let kot = 1; kot <= count; kot += 1, number += 1) {
      const orderType = typeCycle[number % typeCycle.length]!;
      const isAtTable = orderType === 'dine-in';
      const dishes = new Set(Array.from({ length: 1 + upTo(4) }, () => soldDishes[upTo(soldDishes.length)]));
      yield sampleOrder(world, {
        restaurantId,
        number,
        atMs: firstMs + Math.floor(((kot - random()) / count) * 11.5 * hourMs),
        orderType,
        lines: [...dishes].map((dish) => `${dish}x${1 + upTo(3)}`).join(' '),
        kot,
        table: isAtTable ? 1 + (number % 6) : undefined,
        staff: isAtTable ? 6 : 5,
        paid: methodOf(number),
        more: { status: 'completed', ...(number % 3 === 0 && regular(1 + ((number / 3) % 8))) },
      });
    }
  }
}

type Rest = Partial<Sample>;

/** What is going on at this moment, and what happened in the last hours. */
function recentOrders(world: World): Order[] {
  const now = world.now();
  const today = localDate(now);
  const { settings } = world.restaurants.get(mainRestaurantId, mainRestaurantId);
  let kot = 0;

  const staffs = (number: number, minutesAgo: number, orderType: OrderType, lines: string, rest: Rest) => {
    // An order of today stays one, also right after midnight.
    const earliestMs = minutesAgo < 24 * 60 ? Math.min(now, localMoment(today, '00:01')) : 0;
    const atMs = Math.max(earliestMs, now - minutesAgo * minuteMs);
    kot += 1;
    return sampleOrder(world, {
      restaurantId: mainRestaurantId,
      number,
      atMs,
      orderType,
      lines,
      kot,
      staff: 5,
      ...rest,
    });
  };
  const guests = (number: number, minutesAgo: number, orderType: OrderType, lines: string, rest: Rest) =>
    placedByGuest(staffs(number, minutesAgo, orderType, lines, { staff: undefined, ...rest }));
  const accepted = (order: Order) => accept(order, settings);
  const printed = (order: Order): Order => ({ ...order, lastPrintedItems: order.items });
  const at = (date: string, time: string) => isoTime(localMoment(date, time));
  const minutesAgo = (minutes: number) => isoTime(now - minutes * minuteMs);

  const sweets = sampleLines(world, { restaurantId: mainRestaurantId, number: 1048, lines: '27x2' }, 3);
  const nandini = guests(1048, 25, 'dine-in', '17x1 2x1', { table: 9, more: { customerName: 'Nandini' } });
  const zoya = guests(1050, 20, 'dine-in', '1x1 21x2', { table: 3, more: { customerName: 'Zoya' } });

  const withRequest: Order = {
    ...printed(accepted(zoya)),
    messages: [
      {
        _id: partId('orders', 1050, 101),
        sender: 'customer',
        message: 'Can we get less sugar in the chai?',
        createdAt: minutesAgo(12),
      },
      {
        _id: partId('orders', 1050, 102),
        sender: 'staff',
        message: 'Of course, we will tell the kitchen.',
        createdAt: minutesAgo(11),
      },
    ],
    pendingCustomerRequest: {
      requestId: partId('orders', 1050, 201),
      type: 'modify',
      status: 'pending',
      requestedAt: minutesAgo(2),
      addedItems: [],
      removedItems: [{ name: 'Paneer Tikka', previousQuantity: 1, requestedQuantity: 0, delta: -1 }],
      quantityChanges: [{ name: 'Masala Chai', previousQuantity: 2, requestedQuantity: 3, delta: 1 }],
    },
  };

  return [
    staffs(1044, 40, 'dine-in', '1x1 14x2 21x2', { table: 2, staff: 6 }),
    staffs(1045, 95, 'dine-in', '7x1 6x1 12x6 15x2', {
      table: 4,
      staff: 6,
      more: { status: 'served', ...regular(3) },
    }),
    staffs(1046, 15, 'dine-in', '8x1 13x3 24x2', { table: 5, staff: 6, more: { status: 'preparing' } }),
    guests(1047, 3, 'dine-in', '18x2 22x1', { table: 6, more: { customerName: 'Ravi' } }),
    addGuestLines(printed(accepted(nandini)), sweets, 'Nandini', minutesAgo(5)),
    accepted(guests(1049, 4, 'dine-in', '16x2 23x2', { table: 10, more: { customerName: 'Omkar' } })),
    withRequest,
    staffs(1051, 180, 'counter', '18x2 21x2', { paid: 'cash', more: { status: 'completed' } }),
    staffs(1052, 120, 'counter', '7x1 14x2 23x1', {
      paid: 'upi',
      more: { status: 'completed', discountAmount: 40, billPrintToken: 'k7' },
    }),
    staffs(1053, 60, 'counter', '19x2 22x2', {}),
    staffs(1054, 50, 'takeaway', '17x2', { paid: 'card', more: { status: 'ready', ...regular(2) } }),
    guests(1055, 2, 'takeaway', '18x1 21x1', { more: { customerName: 'Nisha', tokenNumber: 'A003' } }),
    advance(
      printed(
        accepted(guests(1056, 30, 'delivery', '6x1 13x4', { more: { tokenNumber: 'A002', ...regular(5) } })),
      ),
      'preparing',
    ),
    advance(
      printed(
        accepted(guests(1057, 70, 'takeaway', '16x1 27x1', { paid: 'upi', more: { tokenNumber: 'A001' } })),
      ),
      'completed',
    ),
    cancel(guests(1058, 80, 'takeaway', '9x1', {}), 'KITCHEN_BUSY'),
    staffs(1059, 90, 'pre-order', '1x2 14x4', {
      more: {
        preOrderStatus: 'PAYMENT_PENDING',
        scheduledAt: isoTime(now + 2 * hourMs),
        preOrderFulfillmentType: 'pickup',
        ...regular(1),
      },
    }),
    staffs(1060, 26 * 60, 'pre-order', '17x3 28x3', {
      paid: 'upi',
      more: {
        preOrderStatus: 'SCHEDULED',
        scheduledAt: at(addDays(today, 1), '13:00'),
        preOrderFulfillmentType: 'delivery',
        deliveryAddress: '7 Tamarind Row, Pune',
        deliveryPincode: '411038',
        ...regular(3),
      },
    }),
    staffs(1061, 27 * 60, 'pre-order', '31x8', {
      more: {
        preOrderStatus: 'PAYMENT_PENDING',
        scheduledAt: at(addDays(today, 3), '20:00'),
        preOrderFulfillmentType: 'dine_in_reservation',
        guestCount: 8,
      },
    }),
    staffs(1062, 28 * 60, 'pre-order', '3x1 20x1', {
      paid: 'cash',
      more: {
        status: 'completed',
        preOrderStatus: 'COMPLETED',
        scheduledAt: at(addDays(today, -1), '19:00'),
        preOrderFulfillmentType: 'pickup',
      },
    }),
  ].map((order) =>
    order.orderType === 'pre-order'
      ? { ...order, manualPreOrder: true, preOrderSource: 'pos_manual' }
      : order,
  );
}

/** Two guests who sit at one table and pay for themselves. */
function ordersOfOther(world: World): Order[] {
  const { settings } = world.restaurants.get(otherRestaurantId, otherRestaurantId);
  const guest = (number: number, customerName: string, lines: string) =>
    accept(
      placedByGuest(
        sampleOrder(world, {
          restaurantId: otherRestaurantId,
          number,
          atMs: world.now() - (40 - number) * minuteMs,
          orderType: 'dine-in',
          lines,
          kot: number,
          table: 101,
          more: { customerName },
        }),
      ),
      settings,
    );
  return [guest(1, 'Ira', '101x2'), guest(2, 'Sunil', '101x1 102x1')].map((order) => ({
    ...order,
    lastPrintedItems: order.items,
  }));
}

export function seedOrders(world: World, random: () => number): void {
  const once = sampleOrder(world, {
    restaurantId: mainRestaurantId,
    number: firstHistoryNumber - 1,
    atMs: world.now() - 120 * dayMs,
    orderType: 'dine-in',
    lines: '11x2',
    kot: 1,
    table: 1,
    staff: 6,
    paid: 'cash',
    more: { status: 'completed', ...regular(9) },
  });
  world.orders.insert(once);
  for (const order of history(world, random)) world.orders.insert(order);
  for (const order of [...recentOrders(world), ...ordersOfOther(world)]) world.orders.insert(order);
}
