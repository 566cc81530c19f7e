import { round2 } from '@/utils/money';
import { mainRestaurantId, seedId } from '../core/seeding';
import { addDays, dayMs, hourMs, isoTime, localDate, localMoment } from '../core/time';
import type { World } from '../core/world';
import { purchaseLine, vendorCopy } from './purchases';
import type { Purchase, PurchaseEntry, PurchaseEntryLine, PurchaseLine } from './types';

/** In the order of their numbers. */
const vendors: [name: string, phone: string, gstin: string][] = [
  ['Greenbasket Growers', '90000 00401', '27BBBBB0000B1Z3'],
  ['Kothi Dairy Supply', '9000000402', '27CCCCC0000C1Z1'],
  ['Madhuban Stores', '', ''],
  ['Clearspring Drinks', '9000000404', '24DDDDD0000D1Z9'],
];

/** What the earlier orders were made of, material x quantity; the vendors took turns. */
const earlier: [vendor: number, lines: string][] = [
  [1, '4x10 3x12 14x60'],
  [3, '8x20 9x10 12x5000'],
  [2, '2x8 5x20 7x4'],
  [4, '15x48 16x24'],
];
const firstEarlier = 6;
const lastNumber = 25;
/** The stock tells of the last three orders, which were for one material each. */
const materialsIn = (number: number) => (number < firstEarlier + 3 ? 1 : 1 + (number % 3));

function seedPurchases(world: World): void {
  const restaurantId = mainRestaurantId;
  const now = world.now();
  const today = localDate(now);

  const line = (text: string): PurchaseLine => {
    const [material = 0, ordered = 0, received = 0] = text.split('x').map(Number);
    const known = world.materials.get(restaurantId, seedId('materials', material));
    return { ...purchaseLine(known, ordered), receivedQuantity: received };
  };
  const purchase = (
    number: number,
    vendor: number,
    status: Purchase['status'],
    items: PurchaseLine[],
    createdAtMs: number,
    updatedAtMs = createdAtMs,
  ) => {
    world.purchases.insert({
      _id: seedId('purchases', number),
      restaurantId,
      createdAt: isoTime(createdAtMs),
      updatedAt: isoTime(updatedAtMs),
      status,
      vendor: vendorCopy(world.vendors.get(restaurantId, seedId('vendors', vendor))),
      items,
    });
  };

  const { purchasePricePerUnit, ...unpriced } = line('14x60');
  const yesterday = localMoment(addDays(today, -1), '17:00');
  const earlierToday = Math.min(now, Math.max(now - 2 * hourMs, localMoment(today, '00:01')));
  purchase(1, 1, 'sent', [line('3x10')], now - 49 * hourMs);
  purchase(2, 2, 'partially_received', [line('1x20x8')], now - 10 * dayMs, yesterday);
  purchase(3, 3, 'draft', [line('8x25')], now - 2 * hourMs);
  purchase(4, 4, 'received', [line('15x48x48')], now - 3 * dayMs, earlierToday);
  purchase(5, 1, 'sent', [line('3x10'), unpriced], now - 26 * hourMs);
  for (let number = firstEarlier; number <= lastNumber; number += 1) {
    const date = addDays(today, -3 * (number - firstEarlier + 1));
    const [vendor, texts] = earlier[(number - firstEarlier) % earlier.length]!;
    const lines = texts.split(' ').slice(0, materialsIn(number));
    const items = lines.map((text) => line(`${text}x${text.split('x')[1]}`));
    purchase(number, vendor, 'received', items, localMoment(date, '09:00'), localMoment(date, '10:00'));
  }
}

/** A line of a bill with its taxes. */
function billLine(
  world: World,
  material: number,
  qty: number,
  gstPct: number,
  isInterState: boolean,
): PurchaseEntryLine {
  const known = world.materials.get(mainRestaurantId, seedId('materials', material));
  const taxable = round2(qty * known.lastPurchasePrice);
  const tax = round2((taxable * gstPct) / 100);
  const half = isInterState ? 0 : round2(tax / 2);
  return {
    itemName: known.name,
    itemId: known._id,
    qty,
    unit: known.unit,
    purchasePrice: known.lastPurchasePrice,
    gstPct,
    taxable,
    cgst: half,
    sgst: half,
    igst: isInterState ? tax : 0,
    total: round2(taxable + (isInterState ? tax : 2 * half)),
  };
}

function seedPurchaseEntries(world: World): void {
  const bill = (
    number: number,
    vendor: number,
    agoMs: number,
    line: PurchaseEntryLine,
    members: Pick<PurchaseEntry, 'invoiceNumber' | 'purchaseType' | 'paymentStatus' | 'paidAmount'>,
  ) => {
    const { _id, name, gstin } = world.vendors.get(mainRestaurantId, seedId('vendors', vendor));
    const at = world.now() - agoMs;
    const { taxable, cgst, sgst, igst, total: grandTotal } = line;
    const { paidAmount } = members;
    const balanceAmount = round2(grandTotal - paidAmount);
    world.purchaseEntries.insert({
      ...members,
      _id: seedId('purchaseEntries', number),
      restaurantId: mainRestaurantId,
      createdAt: isoTime(at),
      updatedAt: isoTime(at),
      supplierId: _id,
      supplierName: name,
      gstin,
      invoiceDate: localDate(at),
      isInterState: igst > 0,
      items: [line],
      summary: { taxable, cgst, sgst, igst, grandTotal, paidAmount, balanceAmount },
    });
  };
  const tomatoes = billLine(world, 3, 10, 5, false);
  const paneer = billLine(world, 1, 8, 5, false);
  const cola = billLine(world, 15, 48, 28, true);
  bill(1, 1, 4 * dayMs, tomatoes, {
    invoiceNumber: 'FF-2031',
    purchaseType: 'Credit',
    paymentStatus: 'Unpaid',
    paidAmount: 0,
  });
  bill(2, 2, dayMs, paneer, {
    invoiceNumber: 'KD-118',
    purchaseType: 'Cash',
    paymentStatus: 'Paid',
    paidAmount: paneer.total,
  });
  bill(3, 4, hourMs, cola, {
    invoiceNumber: 'CS/77',
    purchaseType: 'Credit',
    paymentStatus: 'Partial',
    paidAmount: 500,
  });
}

export function seedProcurement(world: World): void {
  vendors.forEach(([name, phone, gstin], index) => {
    const _id = seedId('vendors', index + 1);
    const createdAt = isoTime(world.now() - 100 * dayMs);
    const members = { name, phone, gstin, address: '', isHidden: false };
    world.vendors.insert({
      ...members,
      _id,
      restaurantId: mainRestaurantId,
      createdAt,
      updatedAt: createdAt,
    });
  });
  seedPurchases(world);
  seedPurchaseEntries(world);
}
