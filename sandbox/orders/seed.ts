import { mainRestaurantId, otherRestaurantId, partId } from '../core/seeding';
import { addDays, dayMs, hourMs, isoTime, localDate, localMoment, minuteMs } from '../core/time';
import type { World } from '../core/world';
import { guestOf } from '../customers/people';
import { earlierHistory, orderHistory } from './history';
import { placedByGuest, type Sample, sampleLines, sampleOrder } from './samples';
import { cookedLines } from './stations';
import { accept, addGuestLines, advance, cancel } from './transitions';
import type { Order, OrderType } from './types';

type Rest = Partial<Sample>;

/** What is going on at this moment, and what happened in the last hours. */
function recentOrders(world: World, ticketsToday: number): Order[] {
  const now = world.now();
  const today = localDate(now);
  const { settings } = world.restaurants.get(mainRestaurantId, mainRestaurantId);
  let kot = ticketsToday;

  const staffs = (number: number, minutesAgo: number, orderType: OrderType, lines: string, rest: Rest) => {
    // Orders of today must stay in today, also when the sample is made right after midnight.
    const earliestMs = minutesAgo < 24 * 60 ? Math.min(now, localMoment(today, '00:01')) : 0;
    const atMs = Math.max(earliestMs, now - minutesAgo * minuteMs);
    kot += 1;
    return sampleOrder(world, {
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
  const barIsReady = (order: Order): Order => ({
    ...order,
    items: cookedLines(order.items, 'ready', (line) => line.kitchenStation === 'bar'),
  });
  const at = (date: string, time: string) => isoTime(localMoment(date, time));
  const minutesAgo = (minutes: number) => isoTime(now - minutes * minuteMs);

  const sweets = sampleLines(world, { number: 1048, lines: '27x2' }, 3);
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

  const pune = (deliveryAddress: string, deliveryPincode = '411038') => ({
    deliveryAddress: `${deliveryAddress}, Pune`,
    deliveryPincode,
  });

  return [
    barIsReady(
      staffs(693, 30, 'dine-in', '32x1 53/Fullx1 54x1 37/Halfx1 41/Familyx1 13x6 39x4 24x3 70x2 30x4 48x2', {
        table: 12,
        staff: 6,
        typed: ['Eggless birthday cake', 450],
        notes: { 53: 'Less spicy', 13: 'Well done', 24: 'No ice, lemon on the side' },
        more: {
          status: 'preparing',
          customerName: 'Wing Commander Raghavendra Narasimhan Deshpande',
          customerNotes: 'Two small children: please serve them first',
        },
      }),
    ),
    staffs(694, 12, 'counter', '8/Halfx1 13x2', {
      typed: ['Gift box', 30],
      notes: { 8: 'कम तीखा' },
      more: { customerName: 'सावित्रीबाई रामचंद्र कुलकर्णी' },
    }),
    advance(
      printed(
        accepted(
          guests(695, 45, 'delivery', '64x1 57/Fullx1 27x2', {
            more: {
              tokenNumber: 'A004',
              customerName: 'Priyadarshini Venkataraghavan',
              customerPhone: '9000000311',
              customerNotes: 'Ring twice, the bell is weak',
              ...pune('Flat 1204, Tower C, Silver Birch Residency, 88 Ferry Hill Road', '411052'),
              deliveryLandmark: 'Behind the water tank',
            },
          }),
        ),
      ),
      'ready',
    ),
    guests(696, 6, 'pre-order', '67x3 49x2', {
      more: {
        preOrderStatus: 'PAYMENT_PENDING',
        scheduledAt: at(addDays(today, 1), '12:30'),
        preOrderFulfillmentType: 'pickup',
        customerName: 'अर्जुन मेहता',
        customerNotes: 'बिना प्याज़ और लहसुन के',
      },
    }),
    advance(
      printed(
        accepted(
          guests(697, 18, 'counter', '62x2 69/Glassx2', {
            notes: { 62: 'Extra butter' },
            more: { tokenNumber: 'A005', customerName: 'Kabir' },
          }),
        ),
      ),
      'preparing',
    ),
    staffs(698, 25 * 60, 'pre-order', '41/Halfx2 14x2 27x4', {
      paid: 'upi',
      more: {
        preOrderStatus: 'SCHEDULED',
        scheduledAt: isoTime(now + 10 * minuteMs),
        preOrderFulfillmentType: 'pickup',
        ...guestOf(6),
      },
    }),
    staffs(699, 5 * 60, 'counter', '45x2 22x2', { paid: 'card', more: { status: 'completed' } }),
    staffs(1044, 40, 'dine-in', '1x1 14x2 21x2', { table: 2, staff: 6 }),
    staffs(1045, 95, 'dine-in', '7x1 6x1 12x6 15x2', {
      table: 4,
      staff: 6,
      more: { status: 'served', customerNotes: 'Birthday: a candle on the dessert', ...guestOf(3) },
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
    staffs(1054, 50, 'takeaway', '17x2', { paid: 'card', more: { status: 'ready', ...guestOf(2) } }),
    guests(1055, 2, 'takeaway', '18x1 21x1', { more: { customerName: 'Nisha', tokenNumber: 'A003' } }),
    advance(
      printed(
        accepted(
          guests(1056, 30, 'delivery', '6x1 13x4', {
            more: {
              tokenNumber: 'A002',
              ...pune('Flat 12, Copper Pod Apartments, 4 Amber Lane'),
              ...guestOf(5),
            },
          }),
        ),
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
        ...guestOf(1),
      },
    }),
    staffs(1060, 26 * 60, 'pre-order', '17x3 28x3', {
      paid: 'upi',
      more: {
        preOrderStatus: 'SCHEDULED',
        scheduledAt: at(addDays(today, 1), '13:00'),
        preOrderFulfillmentType: 'delivery',
        ...pune('7 Tamarind Row'),
        ...guestOf(3),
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
    order.orderType === 'pre-order' && order.createdBy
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
    number: 700,
    atMs: world.now() - 120 * dayMs,
    orderType: 'dine-in',
    lines: '11x2',
    kot: 1,
    table: 1,
    staff: 6,
    paid: 'cash',
    more: { status: 'completed', ...guestOf(9) },
  });
  world.orders.insert(once);
  for (const order of orderHistory(world, random)) world.orders.insert(order);
  const today = localDate(world.now());
  const ticketsToday = world.orders
    .all(mainRestaurantId)
    .filter(({ businessDate }) => businessDate === today);
  const recent = recentOrders(world, ticketsToday.length);
  for (const order of [...recent, ...ordersOfOther(world)]) world.orders.insert(order);
}

export function seedEarlierOrders(world: World, random: () => number, days: number): void {
  for (const order of earlierHistory(world, random, days)) world.orders.insert(order);
}
