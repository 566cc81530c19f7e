import assert from 'node:assert/strict';
import {
  type App,
  addDish,
  addToTable,
  eventually,
  inSheet,
  journey,
  reviewOrder,
  type Sandbox,
  sendToKitchen,
  takeTable,
} from '../harness';

const HALF = 'Half · ₹140';
const FULL = 'Full · ₹240';

/** The amounts on the buttons that were tapped to collect. */
const takings = [184.28, 37.28, 304.5, 530];

async function addCoffee(app: App): Promise<void> {
  await app.type('Search items or SKU…', 'coffee');
  await app.seeNo('QUICK PICKS');
  await addDish(app, 'Filter Coffee');
  await app.tap('Clear search');
}

async function serveAt(app: App, place: 'Counter' | 'Dine-In'): Promise<void> {
  await app.page.getByRole('button', { name: /^Outlet, / }).click();
  await inSheet(app, place).click();
}

/** Leaves out the ticket that the sample restaurant has waiting for a guest at another table. */
async function kitchenTickets(sandbox: Sandbox) {
  return (await sandbox.receipts(9101)).filter(({ text }) => /^(Counter|Table T1) /m.test(text));
}

const amounts = (papers: readonly { text: string }[], line: RegExp) =>
  papers.map(({ text }) => Number(line.exec(text)?.[1] ?? 0)).sort((a, b) => a - b);

/** How many of each dish. */
function count(lines: readonly (readonly [quantity: number, dish: string])[]): Record<string, number> {
  const counts: Record<string, number> = {};
  for (const [quantity, dish] of lines) counts[dish] = (counts[dish] ?? 0) + quantity;
  return counts;
}

/** Each sale once in the books, paid, with the paisa of its bill, and its dishes on the kitchen's tickets. */
async function compareWithBooks(sandbox: Sandbox): Promise<void> {
  // Only orders made on a device have this id: the others are guests' orders from the sample.
  const orders = (await sandbox.orders()).filter(({ clientOrderId }) => clientOrderId);
  const [bills, tickets] = [await sandbox.receipts(9100), await kitchenTickets(sandbox)];
  const inOrder = (values: number[]) => values.sort((a, b) => a - b);
  assert.deepEqual(inOrder(orders.map(({ totalAmount }) => totalAmount)), inOrder([...takings]));
  assert.deepEqual(new Set(orders.map(({ paymentStatus }) => paymentStatus)), new Set(['paid']));
  assert.deepEqual(amounts(bills, /TOTAL +Rs\.([\d.]+)/), inOrder([...takings]));
  assert.deepEqual(amounts(bills, /CGST .+ ([\d.]+)/), inOrder(orders.map(({ cgstAmount }) => cgstAmount)));
  const cooked = tickets.flatMap(({ text }) => [...text.matchAll(/(\d+) x (.+)/g)]);
  const sold = orders.flatMap(({ items }) => items);
  assert.deepEqual(
    count(cooked.map(([, quantity, dish]) => [Number(quantity), dish!.trim()])),
    count(sold.map(({ quantity, snapshotName }) => [quantity, snapshotName])),
  );
}

for (const size of ['smallPhone', 'tablet'] as const) {
  journey(`after a whole evening, screen, paper and books agree (${size})`, async ({ sandbox, openApp }) => {
    await sandbox.control('PUT', 'data/orders', []);
    const app = await openApp({ as: 'cashier', size, printers: { billing: 9100, kitchen: 9101 } });

    await addCoffee(app);
    await addDish(app, 'Paneer Tikka', HALF);
    await reviewOrder(app);
    await app.tap('Collect ₹184.28');

    await serveAt(app, 'Dine-In');
    await takeTable(app, 'T1');
    await addDish(app, 'Malai Kulfi');
    await addDish(app, 'Paneer Tikka', FULL);
    await sendToKitchen(app);

    // Meera has to fetch her purse, and the next guest is served meanwhile.
    await app.tap('Close');
    await serveAt(app, 'Counter');
    await addDish(app, 'Malai Kulfi');
    await addDish(app, 'Malai Kulfi');
    await addDish(app, 'Paneer Tikka', HALF);
    await reviewOrder(app);
    await app.type('Customer name', 'Meera');
    await app.tap('Hold order');

    // The server can't be reached, and then the tablet's battery is empty.
    await sandbox.fault({ path: '/*', times: 0, drop: 'before' });
    await serveAt(app, 'Dine-In');
    await addToTable(app, 'T1');
    await addDish(app, 'Malai Kulfi');
    await sendToKitchen(app);
    await app.tap('Close');
    await serveAt(app, 'Counter');
    await addCoffee(app);
    await reviewOrder(app);
    await app.tap('Collect ₹37.28');
    // The bill is printed up to three seconds after the kitchen's ticket.
    await eventually(async () => assert.equal((await kitchenTickets(sandbox)).length, 4));
    await app.page.waitForTimeout(1000);
    await app.restart();
    await sandbox.control('DELETE', 'faults');
    await app.tap('Print');
    await eventually(async () => assert.equal((await sandbox.receipts(9100)).length, 2));

    await app.tap('Hold orders, 1');
    await app.tap('Resume');
    await app.restart();
    await reviewOrder(app);
    assert.equal(await app.page.getByPlaceholder('Customer name').inputValue(), 'Meera');
    await app.tap('UPI');
    await app.tap('Request ₹304.5 via UPI');

    await serveAt(app, 'Dine-In');
    await addToTable(app, 'T1');
    await addDish(app, 'Paneer Tikka', HALF);
    await sendToKitchen(app);
    await inSheet(app, 'T1').click();
    await inSheet(app, 'Generate bill').click();
    await app.tap('Card');
    await app.rest();
    await app.tap('Collect ₹530');
    await app.see('Collection complete');

    await eventually(() => compareWithBooks(sandbox), 30_000);
    await app.tap('Orders');
    await app.page.getByText('Completed 4').click();
    await app.see(/^4 Orders/);
  });
}
