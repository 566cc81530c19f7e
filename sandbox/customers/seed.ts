/*
 * Fills the main restaurant with sample customers whose records fit the orders already in the
 * world. A person's name, phone and traits follow from his number alone, so every run yields the
 * same people. Orders must be laid before either exported function runs: the first paid order
 * found under a phone number sets when the customer was added and where he came from. Without one,
 * he counts as added now.
 */
import { mainRestaurantId, partId, seedId } from '../core/seeding';
import { dayMs, isoTime } from '../core/time';
import type { World } from '../core/world';
import { customersAPastDay } from '../orders/history';
import type { Order } from '../orders/types';
import { blankCustomer, sourceOf } from './arise';
import { anybody, samplePerson } from './people';
import type { Customer, CustomerNote } from './types';

/** All that clients offer as chips. */
const manyTags = [
  'VIP',
  'Corporate',
  'High Spender',
  'Family',
  'No onion',
  'Less spicy',
  'Hostel',
  'PG',
  'Tiffin',
  'Mess',
];

const manyNotes = [
  'Prefers the garden',
  'खिड़की के पास वाली मेज़ पसंद है',
  'Always asks for extra lemon and green chillies with the starters, and pays by card.',
  'जन्मदिन पर केक साथ लाते हैं',
  'Comes with his parents on Sundays; they need chairs with arms.',
  'बिना प्याज़ का खाना',
  'Wants the bill in the name of his company',
  'मिठाई कम मीठी',
  'Left an umbrella, given back',
  'गाड़ी नंबर नोट कर लें',
  'Booked the Family Room for the 20th',
  'पुराने ग्राहक, अच्छे से स्वागत करें',
];

/** In the order of their numbers. */
const details: Partial<Customer>[] = [
  { customerType: 'vip', tags: ['vip', 'Family'], birthday: '1988-03-14' },
  {},
  { allergies: 'Peanuts' },
  { customerType: 'corporate', companyName: 'Saffron Loom Pvt Ltd', gstNumber: '27EEEEE0000E1Z7' },
  { primarySource: 'online_order' },
  {},
  { customerType: 'wholesale' },
  {},
  {},
  { customerType: 'vip', tags: manyTags },
  {},
];
/**
 * Keyed by customer number. Number 10 carries every note as well as every tag, and so serves as
 * the fullest record.
 */
const notes: Record<number, string[]> = { 1: ['Prefers the garden'], 10: manyNotes };

const streets = ['Amber Lane', 'Tamarind Row', 'Ferry Hill Road', 'Copper Pod Street'];

/**
 * The order of the checks decides where numbers overlap: 120 fits all three and becomes vip, 60
 * becomes corporate, 20 wholesale.
 */
function typeOf(number: number): Customer['customerType'] {
  if (number % 8 === 0) return 'vip';
  if (number % 15 === 0) return 'corporate';
  return number % 20 === 0 ? 'wholesale' : 'regular';
}

/** Those without a line of their own differ by their numbers. */
function furtherDetails(number: number): Partial<Customer> {
  if (number === anybody) return { customerType: 'walk_in' };
  // Days stop at 28, so any month gives a real date. Number 100 yields month 05 and day 17, and
  // with the year below the birthday 1970-05-17.
  const [month, day] = [1 + (number % 12), 1 + (number % 28)].map((part) => String(part).padStart(2, '0'));
  // A condition that fails spreads `false`, which adds no key, so the value of `blankCustomer`
  // stays. The company name asks for the type again because 120 divides by 15 but is a vip.
  return {
    customerType: typeOf(number),
    ...(number % 15 === 0 &&
      typeOf(number) === 'corporate' && { companyName: `${samplePerson(number).name} & Co.` }),
    ...(number % 3 === 0 && {
      address: `${1 + (number % 90)} ${streets[number % streets.length]}, Pune 411038`,
    }),
    ...(number % 4 === 0 && { birthday: `${1960 + (number % 45)}-${month}-${day}` }),
  };
}

/** Everybody has been a customer since the first order that he paid. */
function insertCustomer(world: World, number: number, firstOrder: Order | undefined): void {
  const createdAt = firstOrder?.createdAt ?? isoTime(world.now());
  // An empty entry in `details` still counts as a line of its own, so such a customer gets no
  // further details.
  const members = details[number - 1] ?? furtherDetails(number);
  // Notes go back one day each but never before the customer was added. If that was 3 days ago,
  // they are 1, 2, 3, 3 and so on days old.
  const noteOf = (text: string, index: number): CustomerNote => ({
    _id: partId('customers', number, 1 + index),
    text,
    createdByName: index % 2 === 0 ? 'Imran Shaikh' : 'Kavita Rane',
    // The first one stands on top, so it is the newest.
    createdAt: isoTime(Math.max(Date.parse(createdAt), world.now() - (1 + index) * dayMs)),
  });
  // Later members win, so name and phone always come from `samplePerson`. Part numbers of tags
  // start at 101 to stay apart from those of the notes, which start at 1.
  world.customers.insert({
    ...blankCustomer,
    ...members,
    ...samplePerson(number),
    _id: seedId('customers', number),
    restaurantId: mainRestaurantId,
    createdAt,
    updatedAt: createdAt,
    primarySource: members.primarySource ?? (firstOrder ? sourceOf(firstOrder) : 'counter'),
    tagLog: (members.tags ?? []).map((tag, place) => ({
      id: partId('customers', number, 101 + place),
      title: `Tag ${tag}`,
      type: 'tag',
      createdAt,
    })),
    notes: (notes[number] ?? []).map(noteOf),
  });
}

function insertCustomers(world: World, firstNumber: number, count: number): void {
  // One pass finds the first paid order of each phone number, so the orders need not be searched
  // again for every customer. They may come in any order, since the times are compared.
  const firstOrders = new Map<string, Order>();
  for (const order of world.orders.all(mainRestaurantId)) {
    const known = firstOrders.get(order.customerPhone);
    if (order.payment && (!known || order.createdAt < known.createdAt))
      firstOrders.set(order.customerPhone, order);
  }
  for (let number = firstNumber; number < firstNumber + count; number += 1) {
    insertCustomer(world, number, firstOrders.get(samplePerson(number).phone));
  }
}

export const seedCustomers = (world: World): void => insertCustomers(world, 1, 240);

/** The new guests of the days that `earlierHistory` lays; their numbers follow on `anybody`. */
export function seedEarlierCustomers(world: World, days: number): void {
  // The extra 1 is `anybody` himself, whose number opens the range. With no earlier days nobody is
  // inserted, not even him.
  if (days > 0) insertCustomers(world, anybody, 1 + days * customersAPastDay);
}
