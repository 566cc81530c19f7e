import assert from 'node:assert/strict';
import type { Order } from '@sandbox/orders/types';
import { type App, eventually, journey, type Stage } from '../harness';
import { payElsewhere } from '../harness/people';

const printers = { billing: 9100, kitchen: 9101 } as const;

const FREE_TABLE = 'T7';

const guestOrders = ({ sandbox }: Stage, customerName: string) =>
  sandbox.control<Order>('POST', 'guest/order', {
    via: 'table',
    tableNumber: FREE_TABLE,
    customerName,
    items: [{ name: 'Masala Dosa', quantity: 2 }],
  });

const guestWrites = ({ sandbox }: Stage, { _id }: Order, message: string) =>
  sandbox.control('POST', 'guest/message', { orderId: _id, message });

async function inBooks({ sandbox }: Stage, { _id }: Order): Promise<Order> {
  const orders = await sandbox.orders();
  return orders.find((order) => order._id === _id)!;
}

/** Only this guest's card is left in the list. */
async function findOrder(app: App, customerName: string): Promise<void> {
  await app.type('Search order, table, item...', customerName);
  await app.see(/^1 Order/);
}

journey('a guest’s message is answered once, though the first reply of the server is lost', async (stage) => {
  const app = await stage.openApp({ as: 'cashier', printers });
  await app.tap('Orders');
  const order = await guestOrders(stage, 'Meera');
  await findOrder(app, 'Meera');
  await guestWrites(stage, order, 'Is the chutney spicy?');
  await guestWrites(stage, order, 'We have a child with us');
  await app.page.getByRole('button', { name: 'Chat 2' }).click();
  await app.see('Is the chutney spicy?');
  await app.see('We have a child with us');

  const lostReplies = { method: 'POST', path: '/orders/*', drop: 'after', times: 0 } as const;
  await stage.sandbox.fault(lostReplies);
  await app.type('Type a message…', 'Not at all');
  await app.tap('Send message');
  await app.see('Could not send — check connection');
  await stage.sandbox.control('DELETE', 'faults');
  await app.tap('Close');
  await app.page.getByRole('button', { name: 'Chat', exact: true }).click();
  await app.tap('Send message');
  await eventually(async () => assert.equal(await app.page.getByLabel('Type a message…').inputValue(), ''));
  await app.see('Not at all');

  await guestWrites(stage, order, 'Thank you!');
  await app.see('Thank you!');
  await app.tap('Close');
  await app.page.getByRole('button', { name: 'Chat', exact: true }).waitFor();
  const { messages } = await inBooks(stage, order);
  assert.deepEqual(
    messages.filter(({ sender }) => sender !== 'customer').map(({ message }) => message),
    ['Not at all'],
  );
});

journey(
  'an order stays open while another tablet is paid for it, and its bill is printed again',
  async (stage) => {
    const app = await stage.openApp({ as: 'cashier', size: 'tablet', printers });
    await app.tap('Orders');
    const order = await guestOrders(stage, 'Arjun');
    await findOrder(app, 'Arjun');
    await app.find('Accept order').waitFor();
    await app.rest();
    await app.find('Accept order').dblclick();
    await app.see('CONFIRMED');
    await eventually(async () => assert.equal((await inBooks(stage, order)).status, 'confirmed'));

    await app.tap('Order details');
    await app.see('×2 · ₹120 each');
    await payElsewhere(stage.sandbox, order._id);
    await app.see(/^0 Orders in view/);
    await app.tap('Print bill');
    const { billNumber } = await inBooks(stage, order);
    assert.ok(billNumber);
    await eventually(async () => {
      const papers = await stage.sandbox.receipts(9100);
      assert.equal(papers.length, 1);
      assert.match(papers[0]!.text, /Masala Dosa/);
      assert.match(papers[0]!.text, new RegExp(billNumber.slice(-4)));
    });
    await app.tap('Done');

    await app.tap(await labelOf(app, /^Completed/));
    await app.see('PAID');
  },
);

/** Taps at the moment in which a new order has moved the list: the finger was on its way to the other one. */
const tapWhenAnotherComes = ({ page }: App) =>
  page.waitForFunction(() => {
    const buttons = document.querySelectorAll<HTMLElement>('[aria-label="Accept order"]');
    if (buttons.length > 1) buttons[0]!.click();
    return buttons.length > 1;
  });

journey(
  'an order that slides in under the finger is not accepted, and what its guest writes during a gap counts',
  async (stage) => {
    await stage.sandbox.control('PUT', 'data/orders', []);
    const app = await stage.openApp({ as: 'cashier', size: 'tablet', printers });
    await app.tap('Orders');
    const first = await guestOrders(stage, 'Meera');
    const accept = app.page.getByRole('button', { name: 'Accept order' });
    await accept.waitFor();
    await app.rest();
    const tapped = tapWhenAnotherComes(app);
    const second = await stage.sandbox.control<Order>('POST', 'guest/order', {
      via: 'store',
      customerName: 'Arjun',
      items: [{ name: 'Masala Dosa', quantity: 1 }],
    });
    await tapped;
    await app.page.waitForTimeout(700);
    assert.equal((await inBooks(stage, second)).status, 'pending');
    await accept.first().click();
    await eventually(async () => assert.equal((await inBooks(stage, second)).status, 'confirmed'));

    await app.offline(true);
    await app.page.waitForTimeout(500);
    await guestWrites(stage, first, 'Could we have some water?');
    await app.offline(false);
    await app.page.getByRole('button', { name: 'Chat 1' }).click();
    await app.see('Could we have some water?');
  },
);

/** The text of a chip, with the number in it. */
const labelOf = (app: App, words: RegExp) => app.page.getByText(words).first().innerText();

journey('the tap on a notification opens its order, also when the app has to start first', async (stage) => {
  const app = await stage.openApp({ as: 'cashier', printers });
  const order = await guestOrders(stage, 'Zara');
  const tap = {
    action: 'view_order',
    orderId: order._id,
    printJobId: '',
    tableName: FREE_TABLE,
    kotPayload: '',
  };
  await app.device.set('qrAction', tap);
  await app.see('×2 · ₹120 each');
  await app.tap('Done');

  await stage.sandbox.fault({ path: '/orders/list/tab', delayMs: 3_000, times: 1 });
  await app.restart();
  await app.see('×2 · ₹120 each');
  await app.tap('Done');
  await app.see(/in view/);
});

journey('a bill of this morning is found after hundreds of others, also on a bad line', async (stage) => {
  const sold = (await stage.sandbox.orders()).find(
    ({ orderType, paymentStatus }) => orderType === 'counter' && paymentStatus === 'paid',
  )!;
  const sales = Array.from({ length: 450 }, (_, minutes) => ({
    ...sold,
    _id: `5a0${String(minutes).padStart(21, '0')}`,
    createdAt: new Date(Date.now() - minutes * 60_000).toISOString(),
    customerName: minutes === 449 ? 'Meera' : 'Arjun',
    totalAmount: 10,
  }));
  await stage.sandbox.control('PUT', 'data/orders', sales);
  const app = await stage.openApp({ as: 'cashier', printers });
  await app.tap('Orders');
  await app.tap('All 200');
  await app.see(/^200 Orders in view · 200 loaded/);

  await app.internet('broken');
  await app.type('Search order, table, item...', 'Meera');
  // Another one, at the list's head, asks for the newest orders.
  const readOn = app.page.getByRole('button', { name: 'Retry' }).last();
  await readOn.waitFor();
  await app.internet('on');
  await readOn.click();
  await app.see(/Meera/);
  await app.tap('Clear search');
  await app.see(/^450 Orders · ₹4,500/);
});
