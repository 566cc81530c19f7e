/*
 * Runs orders, receipts and bills through the routes of a bench that is opened anew for each test,
 * and checks the price average directly. The tests lean on seeded records: order 5 asks for 10 kg
 * of Tomato (material 3) and 60 pieces of Lemon (material 14), of which 2 kg and 30 pieces are in
 * stock. Changes to the seed can therefore break the numbers here.
 */
import { mainRestaurantId, seedId } from '../core/seeding';
import { type Bench, openBench } from '../testing/bench';
import { pricesAfter } from './receiving';

let bench: Bench;
beforeEach(async () => {
  bench = await openBench();
});

const material = (number: number) => seedId('materials', number);
const stateOf = (number: number) => bench.world.materials.get(mainRestaurantId, material(number));

// The columns are the state before, the quantity bought, its price and the expected average. The
// dearer delivery gives (10 x 40 + 30 x 60) / 40 = 55. For grams the price is per gram but the
// average per kilogram: 0.5 becomes 500, and (1000 x 400 + 1000 x 500) / 2000 = 450.
test.each([
  ['the first price of all', { unit: 'kg', currentStock: 5, averagePurchasePrice: 0 }, 10, 42, 42],
  ['an empty shelf', { unit: 'kg', currentStock: 0, averagePurchasePrice: 30 }, 10, 42, 42],
  ['a dearer delivery', { unit: 'kg', currentStock: 10, averagePurchasePrice: 40 }, 30, 60, 55],
  [
    'grams, averaged per kilogram',
    { unit: 'grams', currentStock: 1000, averagePurchasePrice: 400 },
    1000,
    0.5,
    450,
  ],
])('the average price after %s', (_what, before, quantity, price, average) => {
  expect(pricesAfter(before, quantity, price)).toEqual({
    averagePurchasePrice: average,
    lastPurchasePrice: price,
    costPerUnit: price,
  });
});

test('an order is received in parts, and a receipt as a whole or not at all', async () => {
  const manager = bench.as(4);
  const path = `/purchases/${seedId('purchases', 5)}`;
  const line = (number: number, receivedQuantity: number, purchasePricePerUnit = 45) => ({
    ingredientId: material(number),
    receivedQuantity,
    purchasePricePerUnit,
  });
  // Gives the status with the order's new state, or with the message when the receipt is refused.
  const receive = async (...items: object[]) => {
    const { status, body } = await manager.post(`${path}/receive`, { items });
    return [status, body.data?.status ?? body.message];
  };
  // A snapshot of all materials, to prove after the refusals that none of them changed a stock or
  // a price.
  const before = JSON.stringify(bench.world.materials.everything());

  // The Tomato line is fine by itself, but the 61st Lemon refuses both.
  expect(await receive(line(3, 7.5), line(14, 61, 4))).toEqual([
    422,
    'Only 60 pieces of Lemon are still open.',
  ]);
  // Lines for the same material add up within one receipt: the first 6 of 10 kg leave 4, so the
  // second 6 are too many.
  expect(await receive(line(3, 6), line(3, 6))).toEqual([422, 'Only 4 kg of Tomato are still open.']);
  expect(await receive(line(3, 7.5), line(1, 1))).toEqual([400, 'This raw material is not on the order.']);
  // A price of 0 already fails the body's schema, which wants more than 0.
  expect((await receive(line(3, 7.5, 0)))[0]).toBe(400);
  expect(JSON.stringify(bench.world.materials.everything())).toBe(before);

  // Lemon is complete now, but 2.5 kg of Tomato are open, so the order as a whole is only partly
  // received.
  expect(await receive(line(3, 7.5), line(14, 60, 4))).toEqual([200, 'partially_received']);
  expect([stateOf(3).currentStock, stateOf(14).currentStock]).toEqual([9.5, 90]);
  expect(await receive(line(3, 3))).toEqual([422, 'Only 2.5 kg of Tomato are still open.']);
  expect(await receive(line(3, 2.5, 50))).toEqual([200, 'received']);
  expect(await receive(line(3, 1))).toEqual([409, 'This order is already received.']);

  // The average carries over both receipts: (2 x 42 + 7.5 x 45 + 2.5 x 50) / 12 = 45.541667, where
  // 42 is the average before the first.
  expect(stateOf(3)).toMatchObject({
    currentStock: 12,
    lastPurchasePrice: 50,
    averagePurchasePrice: 45.541667,
  });
  const { data: movements } = (await manager.get(`/raw-materials/${material(3)}/transactions?type=PURCHASE`))
    .body;
  expect(movements[0]).toMatchObject({ quantity: 2.5, previousStock: 9.5, reason: 'Received PO 00000005' });
  // The later price of 50 replaces 45 for the whole Tomato line, also for the 7.5 kg that came at
  // 45.
  expect((await manager.get(path)).body.data.totalAmount).toBe(10 * 50 + 60 * 4);
});

test('a receipt that names a deleted material says which: staff can leave it out', async () => {
  const manager = bench.as(4);
  await manager.delete(`/raw-materials/${material(14)}`);
  // Tomato still exists and comes first, yet the deleted Lemon stops the receipt. Its name comes
  // from the copy on the order.
  const items = [3, 14].map((number) => ({
    ingredientId: material(number),
    receivedQuantity: 1,
    purchasePricePerUnit: 4,
  }));
  const { status, body } = await manager.post(`/purchases/${seedId('purchases', 5)}/receive`, { items });
  expect([status, body.message]).toEqual([409, 'Lemon was deleted meanwhile.']);
});

test('kilograms on an order don’t come in as grams when the material is measured in grams by now', async () => {
  const manager = bench.as(4);
  const receiveAs = async (unit: string) => {
    await manager.put(`/raw-materials/${material(3)}`, { unit });
    const items = [{ ingredientId: material(3), receivedQuantity: 1, purchasePricePerUnit: 45 }];
    return (await manager.post(`/purchases/${seedId('purchases', 5)}/receive`, { items })).status;
  };
  // The array is filled from left to right, so the stock is read after the receipt was tried.
  expect([await receiveAs('grams'), stateOf(3).currentStock]).toEqual([409, 2]);
  // Another spelling of the order's own unit is no conflict, so 1 kg is added to the 2.
  expect([await receiveAs('Kilograms'), stateOf(3).currentStock]).toEqual([200, 3]);
});

test('an order written in kilograms doesn’t become one in grams when the unit was changed since', async () => {
  const manager = bench.as(4);
  await manager.put(`/raw-materials/${material(1)}`, { unit: 'grams' });
  const order = (unit: string) =>
    manager.post('/purchases', { items: [{ ingredientId: material(1), orderedQuantity: 5, unit }] });
  // The 5 were meant as kilograms; taken as grams they would order a thousandth of that.
  const { status, body } = await order('kg');
  expect([status, body.message]).toEqual([409, expect.stringMatching(/in grams now, not in kg/)]);
  expect((await order('g')).status).toBe(200);
});

test('a new order copies its vendor and the last prices', async () => {
  const manager = bench.as(4);
  const vendorId = seedId('vendors', 1);
  // With both prices at 0 there is no last price to copy, and the line must come without one.
  await bench.nobody.patch(`/__sandbox/data/materials/${material(2)}`, {
    lastPurchasePrice: 0,
    costPerUnit: 0,
  });
  // Material 1 is named twice and must end up as one line of 2 + 2 = 4. At 320 each that makes the
  // total of 1280, to which the unpriced line adds nothing.
  const items = [1, 2, 1].map((number) => ({ ingredientId: material(number), orderedQuantity: 2 }));
  const { data } = (await manager.post('/purchases', { vendorId, items })).body;
  expect(data).toMatchObject({ status: 'draft', totalAmount: 1280 });
  expect(data.items).toHaveLength(2);
  expect(data.items[0]).toMatchObject({ orderedQuantity: 4, purchasePricePerUnit: 320 });
  expect(data.items[1]).not.toHaveProperty('purchasePricePerUnit');

  // Changing and removing the vendor must not reach the order, which keeps the phone number from
  // the day it was made.
  await manager.put(`/vendors/${vendorId}`, { phone: '' });
  await manager.delete(`/vendors/${vendorId}`);
  expect((await manager.get('/vendors')).body.data).toHaveLength(7);
  expect((await manager.get(`/purchases/${data._id}`)).body.data.vendor.phone).toBe('90000 00401');

  // The same stored order is read again: the options change the form of the reply, not the record.
  await bench.nobody.patch('/__sandbox/options', { orderRefsAsIds: true, decimalObjects: true });
  expect((await manager.get(`/purchases/${data._id}`)).body.data).toMatchObject({
    vendor: vendorId,
    items: [{ ingredient: material(1), orderedQuantity: { $numberDecimal: '4' } }, expect.anything()],
    totalAmount: { $numberDecimal: '1280' },
  });
});

test('a bill keeps its amounts to the paisa, small prices as they are, and leaves the stock alone', async () => {
  const manager = bench.as(4);
  // Amounts with a third decimal show the rounding: 404.999 becomes 405 and 10.125 becomes 10.13.
  // The quantity and price of the line below have three decimals too, but must stay exact.
  const taxes = { taxable: 404.999, cgst: 10.125, sgst: 10.125, igst: 0 };
  const line = {
    itemName: 'Sugar',
    itemId: material(12),
    qty: 9000.125,
    unit: 'grams',
    purchasePrice: 0.045,
  };
  // The date is free text for the schema, so even a word passes.
  const bill = {
    supplierName: 'Madhuban Stores',
    invoiceDate: 'yesterday',
    purchaseType: 'Cash',
    paymentStatus: 'Paid',
    isInterState: false,
    items: [{ ...line, gstPct: 5, ...taxes, total: 425.249 }],
    summary: { ...taxes, grandTotal: 425.249, paidAmount: 425.25, balanceAmount: 0 },
    paidAmount: 425.25,
  };
  const { data } = (await manager.post('/purchase-entries', bill)).body;
  expect(data.items[0]).toMatchObject({ ...line, taxable: 405, cgst: 10.13, total: 425.25 });
  expect(data.summary).toMatchObject({ taxable: 405, grandTotal: 425.25 });
  expect((await manager.get('/purchase-entries')).body.data[0]).toEqual(data);
  expect(stateOf(12).currentStock).toBe(9000);
  expect((await manager.post('/purchase-entries', { ...bill, items: [] })).status).toBe(400);
});
