import { addDays, hourMs, localDate, localMoment, minuteMs } from '../core/time';
import type { World } from '../core/world';
import { anybody, guestOf } from '../customers/people';
import { type Sample, sampleOrder } from './samples';
import type { Order, OrderType, PaymentMethod } from './types';

/* The paid orders of the past, from which reports, customers and stock get their figures. */

/** Half the sales at the counter, a third at tables, the rest takeaway. */
const typeCycle: OrderType[] = ['counter', 'dine-in', 'counter', 'takeaway', 'counter', 'dine-in'];
/** All but the two that can't be sold. */
const soldDishes = Array.from({ length: 30 }, (_, index) => index + 1).filter(
  (dish) => dish !== 4 && dish !== 25,
);
const bestSeller = 17;

/** Of 20 orders 9 are paid in cash, 9 by UPI and 2 by card. */
function methodOf(number: number): PaymentMethod {
  const place = (number * 7) % 20;
  if (place < 9) return 'cash';
  return place < 18 ? 'upi' : 'card';
}

/** Ordered and paid on the public site. */
const fromStore: Partial<Order> = {
  onlineOrder: true,
  globalQrOrder: true,
  orderSource: 'global_qr',
  fulfillmentStage: 'packed',
};

/** Some guests come often and some now and then, in turn. Every sixth order has no name. */
function customerOf(number: number): number | undefined {
  const round = Math.floor(number / 6);
  switch (number % 6) {
    case 0:
    case 3:
      return 1 + (Math.floor(number / 3) % 8);
    case 1:
      return 10 + (round % 20);
    case 5:
      return undefined;
    default:
      return 10 + ((2 * round + (number % 6 === 4 ? 1 : 0)) % 171);
  }
}

type Random = () => number;

/** Between 11:00 and 22:30: a third of the sales at noon and half of them in the evening. */
function saleHour(random: Random): number {
  const [part, place] = [random(), random()];
  if (part < 1 / 3) return 12 + 3 * place;
  if (part < 5 / 6) return 19 + 3 * place;
  // An hour before noon, four in the afternoon and the last half an hour.
  const quiet = 5.5 * place;
  if (quiet < 1) return 11 + quiet;
  return quiet < 5 ? 14 + quiet : 17 + quiet;
}

function linesOf(number: number, isWeekend: boolean, random: Random): string {
  const upTo = (count: number) => 1 + Math.floor(random() * count);
  const dishes = new Set(Array.from({ length: upTo(4) }, () => soldDishes[upTo(soldDishes.length) - 1]!));
  if (number % 3 === 1) dishes.delete(bestSeller);
  const lines = [...dishes].map((dish) => `${dish}x${upTo(3) + (isWeekend ? 1 : 0)}`);
  if (number % 3 === 1) lines.push(`${bestSeller}x${upTo(3)}`);
  return lines.join(' ');
}

interface Day {
  date: string;
  firstNumber: number;
  count: number;
  /** The end of the day so far: later orders haven't happened yet. */
  untilMs?: number;
  customer?: (number: number) => number | undefined;
}

/** The orders of a day in the order of their times. */
function ordersOfDay(world: World, random: Random, day: Day): Order[] {
  const { date, firstNumber, count, untilMs = Number.POSITIVE_INFINITY, customer = customerOf } = day;
  const startMs = localMoment(date);
  // Lists of guests' orders reach back 24 hours. So orders from the ordering page end before yesterday: otherwise these
  // lists would depend on the hour at which the sample is made.
  const isPast = date < addDays(localDate(world.now()), -1);
  const isWeekend = [5, 6, 0].includes(new Date(date).getUTCDay());
  const times = Array.from({ length: count }, () => startMs + Math.floor(saleHour(random) * hourMs));
  return times
    .sort((one, other) => one - other)
    .map((atMs, index): Sample => {
      const number = firstNumber + index;
      const orderType = typeCycle[(number + Math.floor(number / 6)) % typeCycle.length]!;
      const isAtTable = orderType === 'dine-in';
      const isFromStore = isPast && orderType === 'takeaway' && number % 2 === 0;
      const guest = customer(number);
      return {
        number,
        atMs,
        orderType,
        lines: linesOf(number, isWeekend, random),
        kot: index + 1,
        table: isAtTable ? 1 + (number % 6) : undefined,
        staff: isFromStore ? undefined : isAtTable ? 6 : 5,
        paid: isFromStore ? 'online' : methodOf(number),
        more: { status: 'completed', ...(isFromStore && fromStore), ...(guest && guestOf(guest)) },
      };
    })
    .filter(({ atMs }) => atMs <= untilMs)
    .map((sample) => sampleOrder(world, sample));
}

export function* orderHistory(world: World, random: Random): Generator<Order> {
  const today = localDate(world.now());
  const ago = (days: number) => addDays(today, -days);

  // Guests who came once and haven't been seen since.
  for (let index = 0; index < 60; index += 1) {
    const customer = () => 181 + index;
    yield* ordersOfDay(world, random, {
      date: ago(210 - 2 * index),
      firstNumber: 134 + index,
      count: 1,
      customer,
    });
  }
  let firstNumber = 194;
  for (let daysAgo = 48; daysAgo > 0; daysAgo -= 1) {
    // The numbers from here to 700 belong to today's orders.
    if (daysAgo === 20) firstNumber = 701;
    const count = 14 + (daysAgo % 7);
    yield* ordersOfDay(world, random, { date: ago(daysAgo), firstNumber, count });
    firstNumber += count;
  }
  const untilMs = world.now() - 70 * minuteMs;
  yield* ordersOfDay(world, random, { date: today, firstNumber: 670, count: 23, untilMs });
}

const ordersAPastDay = 40;
const ordersOfAnybody = 2000;
export const customersAPastDay = 10;
export const firstPastNumber = 100_001;

/** So many dates before all the others, oldest first. */
export function earlierDates(world: World, days: number): string[] {
  const today = localDate(world.now());
  return Array.from({ length: days }, (_, day) => addDays(today, day - days - 210));
}

/** Days of trade before all the others, for lists and reports that have grown for years. */
export function* earlierHistory(world: World, random: Random, days: number): Generator<Order> {
  let typedForAnybody = 0;
  for (const [day, date] of earlierDates(world, days).entries()) {
    const firstNumber = firstPastNumber + day * ordersAPastDay;
    const firstCustomer = firstPastNumber + day * customersAPastDay;
    const customer = (number: number) => {
      const place = number - firstNumber;
      if (place % 4 === 0) return firstCustomer + place / 4;
      if (place % 4 === 1) {
        typedForAnybody += 1;
        return typedForAnybody <= ordersOfAnybody ? anybody : undefined;
      }
      const knownSoFar = (day + 1) * customersAPastDay;
      return firstPastNumber + Math.floor(random() * knownSoFar);
    };
    yield* ordersOfDay(world, random, { date, firstNumber, count: ordersAPastDay, customer });
  }
}
