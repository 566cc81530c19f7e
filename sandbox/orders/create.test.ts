import { seedId } from '../core/seeding';
import { type Bench, openBench } from '../testing/bench';

let bench: Bench;
beforeEach(async () => {
  bench = await openBench();
});

const sent = (dish: number, quantity = 1) => ({ menuItem: seedId('dishes', dish), quantity });
const create = (body: object) => bench.as(5).post('/orders', { orderType: 'counter', ...body });
const material = (number: number) =>
  bench.world.materials.everything().find(({ _id }) => _id === seedId('materials', number))!;

test('an order takes from the stock what its dishes need, once and with a movement for each material', async () => {
  const { body } = await create({ items: [sent(8, 2), sent(21, 3), sent(8)] });
  expect([material(2).currentStock, material(5).currentStock]).toEqual([17.4, 11.2]);
  // Sugar isn't counted, so its stock stays.
  expect(material(12).currentStock).toBe(9000);
  const movements = bench.world.movements.everything().filter((one) => one.order?.orderNumber === '1063');
  expect(
    movements.map((one) => [one.rawMaterial.name, one.previousStock, one.quantity, one.newStock]),
  ).toEqual([
    ['Chicken', 18, 0.6, 17.4],
    ['Tomato', 2, 0.3, 1.7],
    ['Butter', 5, 0.06, 4.94],
    ['Milk', 11.5, 0.3, 11.2],
    ['Tea Leaves', 2500, 12, 2488],
  ]);
  expect(movements[0]).toMatchObject({
    type: 'DEDUCTION',
    reason: 'Order 1063',
    changedBy: { name: 'Asha Pawar' },
  });

  // Food that is cooked already is never refused. The stock only goes down to 0.
  const added = await bench.as(5).post(`/orders/${body.data._id}/add-items`, { items: [sent(1, 40)] });
  expect([added.status, material(1).currentStock]).toEqual([200, 0]);
  await create({ items: [sent(21)], skipStockDeduction: true });
  expect(material(5).currentStock).toBe(11.2);
});

test('what can not be sold is refused, unless the food is cooked already', async () => {
  const shortage = { items: [sent(1, 30)] };
  expect((await create(shortage)).body).toMatchObject({
    code: 'INSUFFICIENT_STOCK',
    errors: ['Insufficient Paneer (need 4.5 kg, have 4 kg)'],
  });
  expect((await create({ items: [sent(4)] })).body).toMatchObject({
    code: 'ITEM_UNAVAILABLE',
    message: 'Tandoori Prawns is not available',
  });
  const unknown = { menuItem: 'gone', quantity: 1 };
  expect((await create({ items: [unknown] })).body.message).toBe('Menu item not found and no snapshot.');
  expect(bench.world.orders.everything().some((order) => order.orderNumber === '1063')).toBe(false);
  expect(material(1).currentStock).toBe(4);

  const { data } = (
    await create({
      items: [sent(1, 30), sent(4), { ...unknown, name: 'Old Soup', price: 90 }],
      skipStockDeduction: true,
    })
  ).body;
  expect(
    data.items.map((line: { snapshotName: string; price: number }) => [line.snapshotName, line.price]),
  ).toEqual([
    ['Paneer Tikka', 240],
    ['Tandoori Prawns', 420],
    ['Old Soup', 90],
  ]);

  await bench.as(1).put('/restaurant', { settings: { dhabaMode: true } });
  expect((await create(shortage)).status).toBe(200);
});

test('while the business day is closed tables wait, but taken money is never refused', async () => {
  const [day] = bench.world.businessDays.everything().filter(({ status }) => status === 'open');
  bench.world.businessDays.patch(day!, { status: 'closed' });
  const items = [sent(21)];
  const atTable = await create({ orderType: 'dine-in', tableId: seedId('tables', 1), items });
  expect([atTable.status, atTable.body.code]).toEqual([422, 'BUSINESS_DAY_CLOSED']);
  expect(
    (await create({ items, paymentStatus: 'paid', paymentMethod: 'cash' })).body.data.businessDayId,
  ).toBeNull();
});

test('a sale keeps its own time, unless the clock of the device is plainly wrong', async () => {
  const now = bench.world.now();
  const timeOf = async (createdAt: number) =>
    Date.parse((await create({ items: [sent(21)], createdAt })).body.data.createdAt) - now;
  expect(await timeOf(now - 6 * 86400_000)).toBe(-6 * 86400_000);
  expect(await timeOf(now - 8 * 86400_000)).toBeGreaterThanOrEqual(0);
  expect(await timeOf(now + 3600_000)).toBeLessThan(60_000);
});

test('a bill that reaches the server after the financial year has the number of its own day', async () => {
  // Half past midnight on 1 April.
  await bench.nobody.post('/__sandbox/reset', { now: Date.parse('2026-03-31T19:00:00Z') });
  const settings = { invoiceNumberFormat: 'fy_sequential' };
  expect((await bench.as(1).put('/restaurant', { settings })).status).toBe(200);
  const items = [sent(21)];
  const [march, april] = [bench.world.now() - 3600_000, bench.world.now()];
  const atTable = await create({
    orderType: 'dine-in',
    tableId: seedId('tables', 1),
    items,
    createdAt: march,
  });
  const payTable = { paymentMethod: 'cash', paidAt: march };
  const paid = [
    await create({ items, createdAt: march }),
    await create({ items, createdAt: april }),
    await bench.as(5).put(`/orders/${atTable.body.data._id}/mark-paid`, payTable),
  ];
  expect(paid.map(({ body }) => body.data.billNumber)).toEqual([
    'FY25-26-001063',
    'FY26-27-001064',
    'FY25-26-001065',
  ]);
});

test('a new bill number can come late', async () => {
  await bench.nobody.patch('/__sandbox/options', { billNumberAfterReads: 2, billPrintTokens: true });
  const { data } = (await create({ items: [sent(21)] })).body;
  expect(data).toMatchObject({ billNumber: null, invoiceNumber: null, billPrintToken: expect.any(String) });
  const numbers = [];
  for (const _read of [1, 2])
    numbers.push((await bench.as(5).get(`/orders/${data._id}`)).body.data.billNumber);
  expect(numbers).toEqual([null, expect.stringMatching(/-001063$/)]);
});

test('whoever asks for a sale that is being made waits for it', async () => {
  await bench.nobody.post('/__sandbox/faults', { method: 'POST', path: '/orders', delayMs: 100 });
  const creation = create({ clientOrderId: 'sale-7', items: [sent(21)] });
  await new Promise((resolve) => setTimeout(resolve, 20));
  const asked = await bench.as(5).get('/orders/client/sale-7');
  expect(asked.body.data._id).toBe((await creation).body.data._id);
  expect((await bench.as(5).get('/orders/client/sale-8')).status).toBe(404);
});
