import assert from 'node:assert/strict';
import type { Order } from '@sandbox/orders/types';
import { type App, eventually, journey, type Sandbox } from '../harness';

const printers = { billing: 9100, kitchen: 9101 } as const;

async function setGst(sandbox: Sandbox, gstMode: 'inclusive' | 'exclusive'): Promise<void> {
  const settings = { gstMode, gstInclusivePricing: gstMode === 'inclusive', defaultGstPercent: 5 };
  await sandbox.control('PATCH', 'data/restaurants/5a0100000000000000000001', { settings });
}

const openOrder = (app: App) => app.tap('Review order and bill');

async function addHalfBiryani(app: App): Promise<void> {
  await app.tap('Quick add Chicken Biryani');
  await app.tap('Half · ₹160');
  await app.tap('Add ₹160');
}

async function choose(app: App, action: string): Promise<void> {
  await app.tap('More actions');
  await app.tap(action);
}

/** Pays, and compares the amount on the button with the one on paper, in the guest's receipt and in the books. */
async function sell(app: App, sandbox: Sandbox, button: string, amount: number): Promise<Order> {
  const [bills, receipts] = [await sandbox.receipts(9100), await app.device.calls('links.open')];
  const known = new Set((await sandbox.orders()).map(({ clientOrderId }) => clientOrderId));
  await app.tap(button);
  await app.see('Search items or SKU…');
  const order = await eventually(async () => {
    const fresh = (await sandbox.orders()).filter(({ clientOrderId }) => !known.has(clientOrderId));
    assert.deepEqual(
      fresh.map(({ totalAmount }) => totalAmount),
      [amount],
    );
    return fresh[0]!;
  });
  await eventually(async () => {
    const [bill, ...others] = (await sandbox.receipts(9100)).slice(bills.length);
    assert.deepEqual(others, []);
    assert.match(bill?.text ?? '', new RegExp(`TOTAL +Rs\\.${amount.toFixed(2).replace('.', '\\.')}`));
    const [receipt] = (await app.device.calls('links.open')).slice(receipts.length);
    assert.match(decodeURIComponent(String(receipt?.args[0])), new RegExp(`Amount (Paid|Due): ₹${amount}\n`));
  }, 20_000);
  return order;
}

async function sendReceipt(app: App): Promise<void> {
  await app.type('10-digit mobile', '98765 43210');
  await app.tap('Send via WhatsApp');
}

journey('sheet, paper, receipt and books agree on every amount', async ({ sandbox, openApp }) => {
  const app = await openApp({ as: 'cashier', printers });

  // GST is added to the prices, and there is a discount. The kitchen gets its ticket before the order is made.
  await app.tap('Quick add Malai Kulfi');
  await openOrder(app);
  await app.tap('Increase quantity');
  await app.type('KOT note (counter)', 'Nut allergy');
  await choose(app, 'Reprint KOT');
  await eventually(async () => {
    const { text = '' } = (await sandbox.receipts(9101)).at(-1) ?? {};
    assert.match(text, /Order DRAFT[\s\S]*Nut allergy[\s\S]*2 x Malai Kulfi/);
  });
  await choose(app, 'Apply discount');
  await app.type('Apply discount', '₹ 20');
  await app.tap('Save');
  await sendReceipt(app);
  await sell(app, sandbox, 'Collect ₹136.5', 136.5);

  // GST is included in the prices. One part of the order is put aside, the other is to be paid later.
  await setGst(sandbox, 'inclusive');
  // An open order keeps the taxes that the guest was told, so the app starts anew.
  await app.restart();
  await app.tap('Quick add Malai Kulfi');
  await addHalfBiryani(app);
  await openOrder(app);
  await app.see('Items ₹223.81 · GST ₹11.19');
  await choose(app, 'Split bill');
  await app.page.getByRole('checkbox', { name: /Chicken Biryani/ }).click();
  await app.tap('Split · Bill 1 ₹75');
  await app.see('Bill split');
  await app.tap('Pay later');
  await sendReceipt(app);
  const due = await sell(app, sandbox, 'Create bill · ₹160', 160);
  assert.equal(due.paymentStatus, 'pending');

  // This order takes in the part that was put aside, and is sold without GST.
  await addHalfBiryani(app);
  await openOrder(app);
  await choose(app, 'Merge order');
  await app.tap('Split bill 1');
  await app.tap('GST applied. Tap to change.');
  await app.see('Items ₹235');
  await app.tap('UPI');
  await sendReceipt(app);
  await sell(app, sandbox, 'Request ₹235 via UPI', 235);
  await app.see('Outlet, Counter');
  await app.seeNo('Hold orders, 1');
});

journey('a refused sale comes back, and is sold once it can be', async ({ sandbox, openApp }) => {
  const app = await openApp({ as: 'cashier', size: 'tablet', printers });
  await app.tap('Quick add Malai Kulfi');
  await app.page.getByRole('button', { name: /Review/ }).click();
  await app.type('Customer name', 'Asha');
  const body = { message: 'Order blocked', errors: ['Insufficient Milk (need 3 l, have 2 l)'] };
  await sandbox.fault({ method: 'POST', path: '/orders', status: 409, body });
  await app.page.getByText('Collect ₹78.75').dblclick();
  await app.tap('OK');
  await app.see('• Milk — only 2 l left, need 3 l');
  await app.tap('Collect ₹78.75');
  await eventually(async () => {
    const sales = await sandbox.requests({ method: 'POST', path: '/orders' });
    assert.deepEqual(
      sales.map(({ status }) => status),
      [409, 200],
    );
    assert.match((await sandbox.receipts(9100)).at(-1)?.text ?? '', /Asha[\s\S]*TOTAL +Rs\.78\.75/);
  }, 20_000);
});

journey('the kitchen hears of an allergy when the guest takes another dish', async ({ sandbox, openApp }) => {
  const app = await openApp({ as: 'cashier', size: 'smallPhone', printers });
  await app.tap('Quick add Malai Kulfi');
  await openOrder(app);
  await app.type('Customer name', 'Asha');
  await app.type('KOT note (counter)', 'Peanut allergy');
  await app.tap('Remove Malai Kulfi');
  await app.see('No items yet');
  await addHalfBiryani(app);
  await openOrder(app);
  await app.tap('Collect ₹168');
  await eventually(async () => {
    const tickets = (await sandbox.receipts(9101)).filter(({ text }) => text.includes('Asha'));
    assert.match(tickets[0]?.text ?? '', /Peanut allergy[\s\S]*Chicken Biryani/);
  }, 20_000);
});

journey('a long order can be seen to its end on a small phone', async ({ openApp }) => {
  const items = Array.from({ length: 40 }, (_, place) => ({
    menuItem: { _id: `dish-${place}`, name: `Dish ${place}`, price: 10 },
    quantity: 1,
    price: 10,
    notes: '',
  }));
  const cart = JSON.stringify({ state: { items, orderType: 'counter' }, version: 0 });
  const app = await openApp({
    as: 'cashier',
    size: 'smallPhone',
    storage: { 'tavolex-cart-storage': cart },
  });
  await openOrder(app);
  const sheet = app.page.getByRole('dialog');
  await sheet.getByText('Dish 0', { exact: true }).hover();
  await eventually(async () => {
    await app.page.mouse.wheel(0, 1500);
    assert.equal(await sheet.getByText('Hold order').count(), 1);
  });
  assert.equal(await sheet.getByText(/^Dish \d+$/).count(), 40);
  await app.tap('Hold order');
  await app.see('Hold orders, 1');
});
