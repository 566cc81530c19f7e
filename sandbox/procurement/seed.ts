/*
 * Fills the world with vendors, orders and bills in many states: open, partly received, cancelled,
 * unpriced, unpaid or oddly written. Short texts such as "3x10x4" become order lines through
 * `lineOf`, and `insertDelivery` makes an order and its bill from the same lines. Times are
 * counted back from `world.now()`, so the samples stay recent. Materials must exist before
 * `seedProcurement` runs, and it inserts the vendors first because orders and bills look them up.
 * Records go straight into the store, past the checks and the rounding of the routes.
 */
import { round2 } from '@/utils/money';
import { mainRestaurantId, seedId } from '../core/seeding';
import { addDays, dayMs, hourMs, isoTime, localDate, localMoment, minuteMs } from '../core/time';
import type { World } from '../core/world';
import { earlierDates, firstPastNumber } from '../orders/history';
import { purchaseLine, vendorCopy } from './purchases';
import type { Purchase, PurchaseEntry, PurchaseLine, Vendor } from './types';

/** In the order of their numbers. */
const vendors: [name: string, phone: string, gstin: string, address?: string][] = [
  ['Greenbasket Growers', '90000 00401', '27BBBBB0000B1Z3', 'Stall 18, Old Vegetable Market, Pune 411037'],
  ['Kothi Dairy Supply', '9000000402', '27CCCCC0000C1Z1'],
  ['Madhuban Stores', '', ''],
  ['Clearspring Drinks', '9000000404', '24DDDDD0000D1Z9'],
  ['श्री अन्नपूर्णा भंडार', '9000000405', '', 'दुकान 7, लक्ष्मी रोड, पुणे 411030'],
  [
    'Konkan Coast Seafood and Cold Storage Private Limited',
    '+91 90000 00406',
    '30EEEEE0000E1Z5',
    'Unit 4, Harbour Cold Storage Complex, Jetty Road, Panaji 403001',
  ],
  ['Tamarind Row Packaging', '09000000407', ''],
  ['Coal yard, Gate 3', '20406', ''],
];

/**
 * The place in the list decides the number, so a new vendor belongs at the end: anywhere else it
 * would shift the ids that orders, bills and tests use.
 */
function seedVendors(world: World): void {
  const createdAt = isoTime(world.now() - 100 * dayMs);
  vendors.forEach(([name, phone, gstin, address = ''], index) => {
    const members = { name, phone, gstin, address, isHidden: false, createdAt, updatedAt: createdAt };
    world.vendors.insert({ _id: seedId('vendors', index + 1), restaurantId: mainRestaurantId, ...members });
  });
}

const vendorOf = (world: World, number: number): Vendor =>
  world.vendors.get(mainRestaurantId, seedId('vendors', number));

/** "3x10x4": 10 of material 3 ordered and 4 received. */
function lineOf(world: World, text: string): PurchaseLine {
  // Parts left out count as 0, so "3x10" is a line of which nothing has arrived.
  const [material = 0, ordered = 0, receivedQuantity = 0] = text.split('x').map(Number);
  const known = world.materials.get(mainRestaurantId, seedId('materials', material));
  return { ...purchaseLine(known, ordered), receivedQuantity };
}

/**
 * Removes the member itself instead of setting it to undefined, as on a line whose price was never
 * known.
 */
const withoutPrice = ({ purchasePricePerUnit, ...line }: PurchaseLine): PurchaseLine => line;

interface SamplePurchase {
  number: number;
  vendor?: number;
  status: Purchase['status'];
  items: PurchaseLine[];
  createdAtMs: number;
  updatedAtMs?: number;
}

/**
 * Without a time of its own, the last update is the moment of creation. Without a vendor, the
 * order stores null.
 */
function insertPurchase(world: World, sample: SamplePurchase): Purchase {
  const { number, vendor, status, items, createdAtMs, updatedAtMs = createdAtMs } = sample;
  return world.purchases.insert({
    _id: seedId('purchases', number),
    restaurantId: mainRestaurantId,
    createdAt: isoTime(createdAtMs),
    updatedAt: isoTime(updatedAtMs),
    status,
    vendor: vendor ? vendorCopy(vendorOf(world, vendor)) : null,
    items,
  });
}

type BillMembers = Pick<PurchaseEntry, 'invoiceNumber' | 'purchaseType' | 'paymentStatus'>;

/**
 * Times and amounts are set apart from the members that go into the bill unchanged.
 */
interface SampleBill extends BillMembers {
  number: number;
  vendor?: number;
  atMs: number;
  /** As it stands on the paper; without it the day on which the bill was written down. */
  invoiceDate?: string;
  gstPct?: number;
  /** What is paid so far of a bill that is paid in part; without it half of it is. */
  paidAmount?: number;
}

/** The bill for goods, from another state when the vendor's tax number says so. */
function insertBill(world: World, goods: PurchaseLine[], sample: SampleBill): void {
  // `gstPct` and the part payment are taken out here, so that `members` holds only what is stored
  // as it stands.
  const { number, vendor, atMs, gstPct = 5, paidAmount: paidInPart, ...members } = sample;
  const supplier = vendor ? vendorOf(world, vendor) : undefined;
  // A bill without a vendor gets no `supplierId`, and an empty name and tax number.
  const { _id: supplierId, name: supplierName = '', gstin = '' } = supplier ?? {};
  // A vendor without a tax number counts as one from the same state.
  const isInterState = gstin !== '' && !gstin.startsWith('27');
  // Each amount is rounded before the next is worked out from it. A taxable 405 at 5% gives a tax
  // of 20.25, so each half is 10.13 and the total 425.26: it is built from the doubled half, not
  // from the tax, so that it matches the parts shown. From another state the whole tax is `igst`
  // and the halves are 0.
  const items = goods.map(({ ingredient, orderedQuantity: qty, purchasePricePerUnit: purchasePrice = 0 }) => {
    const taxable = round2(qty * purchasePrice);
    const tax = round2((taxable * gstPct) / 100);
    const half = isInterState ? 0 : round2(tax / 2);
    const igst = isInterState ? tax : 0;
    return {
      ...{ itemName: ingredient.name, itemId: ingredient._id, unit: ingredient.unit },
      ...{ qty, purchasePrice, gstPct, taxable, cgst: half, sgst: half, igst },
      total: round2(taxable + igst + 2 * half),
    };
  });
  // Adds up the rounded lines, so the summary agrees with them to the paisa.
  const sumOf = (member: 'taxable' | 'cgst' | 'sgst' | 'igst' | 'total') =>
    round2(items.reduce((sum, line) => sum + line[member], 0));
  const grandTotal = sumOf('total');
  // Works out all three cases and picks one by the status. `paidInPart` counts only for a partial
  // payment, where half of the total stands in for it when missing.
  const paidAmount = { Paid: grandTotal, Unpaid: 0, Partial: paidInPart ?? round2(grandTotal / 2) }[
    members.paymentStatus
  ];
  // The day of writing stands before `...members`, so that a date given for the bill replaces it.
  world.purchaseEntries.insert({
    invoiceDate: localDate(atMs),
    ...members,
    _id: seedId('purchaseEntries', number),
    restaurantId: mainRestaurantId,
    createdAt: isoTime(atMs),
    updatedAt: isoTime(atMs),
    supplierId,
    supplierName,
    gstin,
    isInterState,
    items,
    summary: {
      ...{ taxable: sumOf('taxable'), cgst: sumOf('cgst'), sgst: sumOf('sgst'), igst: sumOf('igst') },
      ...{ grandTotal, paidAmount, balanceAmount: round2(grandTotal - paidAmount) },
    },
    paidAmount,
  });
}

/** What the first four vendors bring, material x quantity. */
const deliveries = ['4x10 14x20 3x12', '7x2 6x3 5x20', '8x20 9x6 12x5000', '15x24 16x24 35x24'];

/**
 * Chosen by `place`, like the vendor. Both lists have four members, so a vendor's deliveries are
 * always paid in the same way: the third's are unpaid, the fourth's paid in part.
 */
const payments: Omit<BillMembers, 'invoiceNumber'>[] = [
  { purchaseType: 'Cash', paymentStatus: 'Paid' },
  { purchaseType: 'Cash', paymentStatus: 'Paid' },
  { purchaseType: 'Credit', paymentStatus: 'Unpaid' },
  { purchaseType: 'Credit', paymentStatus: 'Partial' },
];

/** An order that came complete, with its bill. `place` decides what it was. */
function insertDelivery(
  world: World,
  { number, billNumber, date, place }: { number: number; billNumber: number; date: string; place: number },
): void {
  // Place 4 is vendor 1 again, but with two goods instead of one, as the number of goods repeats
  // after three places.
  const vendor = 1 + (place % deliveries.length);
  const goods = deliveries[vendor - 1]!.split(' ').slice(0, 1 + (place % 3));
  // Repeats the quantity as the received one: "4x10" becomes "4x10x10".
  const items = goods.map((text) => lineOf(world, `${text}x${text.split('x')[1]}`));
  // Ordered at 9:00, delivered at 10:00 and billed half an hour later.
  const arrivedMs = localMoment(date, '10:00');
  const createdAtMs = localMoment(date, '09:00');
  insertPurchase(world, { number, vendor, status: 'received', items, createdAtMs, updatedAtMs: arrivedMs });
  const payment = payments[place % payments.length]!;
  insertBill(world, items, {
    ...payment,
    number: billNumber,
    vendor,
    atMs: arrivedMs + 30 * minuteMs,
    invoiceNumber: `B-${1000 + number}`,
  });
}

export function seedProcurement(world: World): void {
  seedVendors(world);
  const now = world.now();
  const today = localDate(now);
  const line = (text: string) => lineOf(world, text);
  const yesterdayMs = localMoment(addDays(today, -1), '17:00');
  // Two hours ago, but kept within today: at 1:00 it is 0:01 instead of 23:00 yesterday. In the
  // first minute of the day 0:01 is still to come, and the current time is used.
  const earlierTodayMs = Math.min(now, Math.max(now - 2 * hourMs, localMoment(today, '00:01')));

  const insert = (
    number: number,
    vendor: number | undefined,
    status: Purchase['status'],
    items: PurchaseLine[],
    agoMs: number,
    updatedAtMs?: number,
  ) => insertPurchase(world, { number, vendor, status, items, createdAtMs: now - agoMs, updatedAtMs });
  // The numbers become ids, and 6 to 25 are left for the loop below. The tests rely on order 5 and
  // its two lines.
  insert(1, 1, 'sent', [line('3x10')], 49 * hourMs);
  insert(2, 2, 'partially_received', [line('1x20x8')], 10 * dayMs, yesterdayMs);
  insert(3, 3, 'draft', [line('8x25')], 2 * hourMs);
  insert(4, 4, 'received', [line('15x48x48')], 3 * dayMs, earlierTodayMs);
  insert(5, 1, 'sent', [line('3x10'), line('14x60')], 26 * hourMs);
  // The price is set by hand and differs from what the material would give.
  insert(26, 5, 'cancelled', [{ ...line('8x10'), purchasePricePerUnit: 115 }], 5 * dayMs);
  // Materials 17 to 24, 5 of each. With neither prices nor a vendor, this order has a total of 0.
  const unpriced = Array.from({ length: 8 }, (_, index) => withoutPrice(line(`${17 + index}x5`)));
  insert(27, undefined, 'draft', unpriced, 4 * dayMs);
  // A long order over the first 30 materials, each up to its minimum, or 24 where that is 0.
  const monthly = Array.from({ length: 30 }, (_, index) => {
    const { minThreshold } = world.materials.get(mainRestaurantId, seedId('materials', 1 + index));
    return line(`${1 + index}x${minThreshold || 24}`);
  });
  insert(28, 3, 'sent', monthly, 6 * dayMs);

  insertBill(world, [line('3x10')], {
    ...{ number: 1, vendor: 1, atMs: now - 2 * dayMs, invoiceNumber: 'FF-2031' },
    ...{ purchaseType: 'Credit', paymentStatus: 'Unpaid' },
  });
  insertBill(world, [line('1x8')], {
    ...{ number: 2, vendor: 2, atMs: yesterdayMs, invoiceNumber: 'KD-118' },
    ...{ purchaseType: 'Cash', paymentStatus: 'Paid' },
  });
  insertBill(world, [line('15x48')], {
    ...{ number: 3, vendor: 4, atMs: earlierTodayMs, invoiceNumber: 'CS/77', gstPct: 28 },
    ...{ purchaseType: 'Credit', paymentStatus: 'Partial', paidAmount: 500 },
  });
  // One delivery every third day, from 3 to 60 days ago. The bills run from 4 to 23, after the
  // three above, so order and bill numbers differ by 2.
  for (let place = 0; place < 20; place += 1) {
    const date = addDays(today, -3 * (place + 1));
    insertDelivery(world, { number: 6 + place, billNumber: 4 + place, date, place });
  }

  // Written down by hand, each with something missing or unusual.
  const byHand = { purchaseType: 'Cash', paymentStatus: 'Paid' } as const;
  const daysAgo = (days: number) => localMoment(addDays(today, -days), '18:20');
  // No invoice number here; the next bill has no vendor, and the last one a date in another form
  // than `localDate` would fill in.
  insertBill(world, [line('31x50')], { ...byHand, number: 24, vendor: 1, atMs: daysAgo(2) });
  insertBill(world, [line('14x20')], { ...byHand, number: 25, atMs: daysAgo(4), invoiceNumber: '77' });
  insertBill(world, [line('34x40')], {
    ...{ ...byHand, number: 26, vendor: 8, atMs: daysAgo(5) },
    ...{ invoiceNumber: 'GATE 3/118', invoiceDate: '05/03/2027' },
  });
}

/** One delivery on each day for which `earlierHistory` makes orders. */
export function seedEarlierPurchases(world: World, days: number): void {
  // Order and bill share one number, counted up from `firstPastNumber`. The vendors must be in the
  // world already, so this runs after `seedProcurement`.
  earlierDates(world, days).forEach((date, place) => {
    const number = firstPastNumber + place;
    insertDelivery(world, { number, billNumber: number, date, place });
  });
}
