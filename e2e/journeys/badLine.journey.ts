import assert from 'node:assert/strict';
import { seedId } from '@sandbox/core/seeding';
import type { Order } from '@sandbox/orders/types';
import { type App, addDish, eventually, journey, reviewOrder, type Sandbox } from '../harness';
import { inSheet, sendToKitchen, takeTable } from '../harness/cashier';
import { signInElsewhere } from '../harness/people';

const GATEWAY_PAGE = '<html><title>502 Bad Gateway</title></html>';

/** Another till sells until the journey ends: each sale changes the lists that all devices show. */
async function sellElsewhere(sandbox: Sandbox): Promise<void> {
  const send = await signInElsewhere(sandbox, 'owner');
  const items = [{ menuItem: seedId('dishes', 2), quantity: 1 }];
  const sell = () =>
    send('POST', '/orders', { orderType: 'counter', items }).catch(() => clearInterval(timer));
  const timer = setInterval(sell, 700);
}

const soldBy = async (sandbox: Sandbox) =>
  (await sandbox.orders()).filter(({ clientOrderId }) => clientOrderId);

journey('on a slow line a sale goes out at once, and its bill has its number', async (stage) => {
  const { sandbox } = stage;
  await sandbox.control('PUT', 'data/orders', []);
  const app = await stage.openApp({
    as: 'cashier',
    size: 'tablet',
    printers: { billing: 9100, kitchen: 9101 },
  });
  await app.see(/quick picks/i);
  await sandbox.fault({ path: '/*', times: 0, delayMs: 3_000 });
  await sellElsewhere(sandbox);
  await app.page.waitForTimeout(6_000);

  for (const count of [1, 2, 3]) {
    await addDish(app, 'Malai Kulfi');
    await reviewOrder(app);
    const charge = app.page.getByRole('button', { name: /^Collect ₹/ });
    await app.placeOf(charge);
    const tappedAtMs = Date.now();
    await charge.click();
    await app.see('Search items or SKU…');
    const sale = await eventually(async () => {
      const sales = await soldBy(sandbox);
      assert.equal(sales.length, count);
      return sales.sort((a, b) => b.createdAt.localeCompare(a.createdAt))[0]!;
    });
    const requests = await sandbox.requests({ method: 'POST', path: '/orders' });
    const request = requests.find(({ body }) => (body as Order).clientOrderId === sale.clientOrderId)!;
    const waitedMs = Date.parse(request.at) - tappedAtMs;
    assert.ok(waitedMs < 1_000, `sent after ${waitedMs} ms`);
    await eventually(async () => {
      const bills = await sandbox.receipts(9100);
      assert.equal(bills.length, count);
      assert.match(bills.at(-1)!.text, new RegExp(sale.billNumber!.slice(-4)));
    }, 15_000);
  }
});

async function openBoard(app: App, order: Order) {
  await app.tap('KDS');
  const card = app.page.getByRole('article', { name: `Order #${order.orderNumber}`, exact: true });
  await card.waitFor();
  return card;
}

journey('while a gateway answers for the server, everybody works on', async ({ sandbox, openApp }) => {
  await sandbox.control('PUT', 'data/orders', []);
  const send = await signInElsewhere(sandbox, 'owner');
  const items = [{ menuItem: seedId('dishes', 1), quantity: 1 }];
  const { data: toCook } = await send<{ data: Order }>('POST', '/orders', { orderType: 'counter', items });
  const toPack = await sandbox.control<Order>('POST', 'guest/order', {
    via: 'store',
    customerName: 'Meera',
    items: [{ name: 'Masala Dosa', quantity: 2 }],
  });
  await send('POST', `/online-orders/${toPack._id}/accept`, {});
  const [till, waiter, cook, packer] = await Promise.all([
    openApp({ as: 'cashier', size: 'tablet' }),
    openApp({ as: 'waiter' }),
    openApp({ as: 'cook', size: 'tablet' }),
    openApp({ as: 'admin', size: 'tablet' }),
  ]);
  const card = await openBoard(cook, toCook);
  await packer.tap('Menu');
  await packer.tap('Online Orders');
  await packer.see('Meera');
  await waiter.page.getByRole('button', { name: /^Outlet, / }).click();
  await inSheet(waiter, 'Dine-In').click();
  await waiter.see('T1');

  await sandbox.fault({ path: '/*', times: 0, status: 502, body: GATEWAY_PAGE });
  const everybody = [
    async () => {
      await addDish(till, 'Malai Kulfi');
      await reviewOrder(till);
      await till.page.getByRole('button', { name: /^Collect ₹/ }).click();
      await till.see('Search items or SKU…');
    },
    async () => {
      await takeTable(waiter, 'T1');
      await addDish(waiter, 'Malai Kulfi');
      await sendToKitchen(waiter);
      await inSheet(waiter, 'T1').click();
      await inSheet(waiter, 'Generate bill').click();
      await waiter.tap('Cash');
      await waiter.rest();
      await waiter.tap('Collect ₹75');
      await waiter.see('Collection complete');
    },
    async () => {
      await cook.rest();
      await card.getByRole('button', { name: 'Accept' }).click();
      await card.getByText('PREPARING').waitFor();
      await cook.rest();
      await card.getByRole('button', { name: 'Ready' }).click();
      await card.waitFor({ state: 'detached' });
    },
    async () => {
      await packer.rest();
      await packer.tap('Start Cooking');
      await packer.see('COOKING');
      await packer.rest();
      await packer.find('Packed').last().click();
      await packer.see('PACKED');
    },
  ];
  await Promise.all(everybody.map((work) => work()));
  await till.page.waitForTimeout(20_000);
  for (const app of [till, waiter, cook, packer]) await app.seeNo(/something went wrong|failed|could not/i);

  await sandbox.control('DELETE', 'faults');
  await eventually(async () => {
    const orders = await sandbox.orders();
    const state = (id: string) => orders.find(({ _id }) => _id === id)?.status;
    assert.deepEqual([state(toCook._id), state(toPack._id)], ['ready', 'completed']);
    const sold = orders.filter(({ clientOrderId }) => clientOrderId);
    assert.deepEqual(
      sold.map(({ paymentStatus, totalAmount }) => [paymentStatus, totalAmount]),
      [
        ['paid', 78.75],
        ['paid', 75],
      ],
    );
  }, 60_000);
});
