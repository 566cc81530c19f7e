/*
 * Follows orders from a cashier, or a guest, to the boards, tickets and voice of the kitchen's
 * tablets. Orders and staff changes come in over the sandbox's API, as if from other devices,
 * while the tablets under test are driven through their screens. Results are then read where they
 * count: on the order's card, in the sandbox's books, on the paper at a printer's port, or in the
 * recorded speech calls. Most steps reach the tablets with a delay, so checks are polled, and a
 * fixed wait stands where something must not happen.
 */
import assert from 'node:assert/strict';
import { seedId } from '@sandbox/core/seeding';
import type { Order } from '@sandbox/orders/types';
import type { Locator } from 'playwright-core';
import { type App, eventually, journey, type Sandbox } from '../harness';
import { accountOf, payElsewhere, signInElsewhere } from '../harness/people';

/**
 * Places in the seeded list of dishes, which seedId turns into ids. The first journey relies on
 * TIKKA going to the cook and DRINK to the barkeeper.
 */
const TIKKA = 1;
const DRINK = 21;
const SWEET = 27;

/** A cashier at another device. */
async function cashier(sandbox: Sandbox) {
  const send = await signInElsewhere(sandbox, 'cashier');
  const post = async (path: string, body: object) => {
    const { data } = await send<{ data: Order }>('POST', path, body);
    return data;
  };
  // Each argument becomes a line of its own with quantity 1, so the items of the returned order
  // stand in the order of the arguments. The note lets a journey check that the card shows it
  // beside the dish.
  const items = (...dishes: number[]) =>
    dishes.map((dish) => ({ menuItem: seedId('dishes', dish), quantity: 1, notes: 'Peanut allergy' }));
  return {
    order: (...dishes: number[]) =>
      post('/orders', { orderType: 'counter', items: items(...dishes), skipStockDeduction: true }),
    orderAtTable: (...dishes: number[]) =>
      post('/orders', { orderType: 'dine-in', tableId: seedId('tables', 1), items: items(...dishes) }),
    add: ({ _id }: Order, ...dishes: number[]) =>
      post(`/orders/${_id}/add-items`, { items: items(...dishes) }),
  };
}

/** The owner at his own device, with the account of the cook whom journeys sign in. */
async function ownerOfCook(sandbox: Sandbox) {
  const send = await signInElsewhere(sandbox, 'owner');
  const { data: crew } = await send<{ data: { _id: string; mobile: string }[] }>('GET', '/crew');
  // The crew list is matched by mobile number, the sign-in that the cook's account uses. The same
  // object is then left out of others by identity.
  const cook = crew.find(({ mobile }) => mobile === accountOf('cook').signIn)!;
  // The arguments are the cook's whole new list of kitchens: after moveTo('bar') he no longer gets
  // food, as a later journey checks.
  const moveTo = (...kitchenIds: string[]) => send('PATCH', `/crew/${cook._id}`, { kitchenIds });
  return { send, cook, others: crew.filter((one) => one !== cook), moveTo };
}

const spoken = async ({ device }: App) =>
  (await device.calls('speech.speak')).map(({ args }) => String(args[0]));

/**
 * The exact name matters: without it, "Order #1" would also match the card of order 12.
 */
const cardOf = (app: App, { orderNumber }: Order) =>
  app.page.getByRole('article', { name: `Order #${orderNumber}`, exact: true });

/**
 * Looks for the button inside the order's card, because other cards on the board have buttons with
 * the same names.
 */
async function press(app: App, order: Order, name: string): Promise<void> {
  await app.rest();
  await cardOf(app, order).getByRole('button', { name, exact: true }).click();
}

/**
 * An impatient finger taps three times and means one step. The page makes the taps, by its own clock: from here they could
 * come so slowly on a busy computer that each counts.
 */
const tapImpatiently = (button: Locator) =>
  button.evaluate(async (element) => {
    // Normally the taps fall at about 0, 100 and 200 ms. If the page stalls and each pause takes
    // 250 ms, they fall at 0 and 250, and the third is dropped because 500 is past the limit.
    const endMs = performance.now() + 400;
    for (let taps = 0; taps < 3 && performance.now() < endMs; taps += 1) {
      // The events go straight to this element, even if it has moved or changed its label since
      // the last tap. They bubble, so that a listener further up the page hears them too.
      for (const type of ['mousedown', 'mouseup', 'click']) {
        element.dispatchEvent(new MouseEvent(type, { bubbles: true, cancelable: true }));
      }
      await new Promise((resolve) => setTimeout(resolve, 100));
    }
  });

journey('two cooks at one order, each with his own dishes', async ({ sandbox, openApp }) => {
  // The two tablets print at different ports, so that each station's paper can be checked by
  // itself. Nobody prints at 9100, which the last line confirms.
  const [kitchen, bar] = await Promise.all([
    openApp({ as: 'cook', size: 'tablet', printers: { kitchen: 9101 } }),
    openApp({ as: 'barkeeper', size: 'tablet', printers: { kitchen: 9102 } }),
  ]);
  await Promise.all([kitchen.tap('KDS'), bar.tap('KDS')]);
  await Promise.all([kitchen.see(/Timer/), bar.see('KDS')]);
  const inBooks = async ({ _id }: Order) => (await sandbox.orders()).find((order) => order._id === _id)!;

  const till = await cashier(sandbox);
  const order = await till.order(TIKKA, DRINK);
  const [tikka, drink] = order.items.map(({ snapshotName }) => snapshotName);
  await cardOf(kitchen, order).getByText(`1 ${tikka} • Peanut allergy`).waitFor();
  await cardOf(bar, order).getByText(`1 ${drink} • Peanut allergy`).waitFor();
  // The first ticket comes out without a tap. "Print" below makes the second, which is why that
  // one is read at index 1.
  await eventually(async () => assert.equal((await sandbox.receipts(9101)).length, 1));

  // A double tap on "Accept" must not also tap the button that comes next and says that the food is cooked.
  await kitchen.rest();
  await cardOf(kitchen, order).getByRole('button', { name: 'Accept' }).dblclick();
  await cardOf(kitchen, order).getByText('PREPARING').waitFor();
  await press(kitchen, order, 'Print');
  await eventually(async () => {
    const papers = await sandbox.receipts(9101);
    assert.equal(papers.length, 2);
    assert.match(papers[1]!.text, new RegExp(tikka!));
    assert.doesNotMatch(papers[1]!.text, new RegExp(drink!));
  });
  // The cook's "Ready" covers his own dish only: his card goes, the drink stays pending in the
  // books, and the bar's card still says CONFIRMED.
  await press(kitchen, order, 'Ready');
  await cardOf(kitchen, order).waitFor({ state: 'detached' });
  await eventually(async () => {
    const { items } = await inBooks(order);
    assert.deepEqual(
      items.map(({ status }) => status),
      ['ready', 'pending'],
    );
  });
  await cardOf(bar, order).getByText('CONFIRMED').waitFor();

  // The bar accepts while offline, and meanwhile the order grows by another tikka. When the stored
  // step is sent, it must touch the drink alone, so the three items end as ready, preparing and
  // pending.
  await bar.offline(true);
  await press(bar, order, 'Accept');
  await bar.see('You are offline. Changes will sync when connected.');
  await cardOf(bar, order).getByText('PREPARING').waitFor();
  await till.add(order, TIKKA);
  // nth counts from zero, so this waits for a second tikka line: the card has come back with the
  // finished dish and the added one.
  await cardOf(kitchen, order).getByText(`1 ${tikka} • Peanut allergy`).nth(1).waitFor();
  await bar.offline(false);
  await eventually(async () => {
    const { items } = await inBooks(order);
    assert.deepEqual(
      items.map(({ status }) => status),
      ['ready', 'preparing', 'pending'],
    );
  });
  await press(bar, order, 'Ready');
  await cardOf(bar, order).waitFor({ state: 'detached' });
  // The added tikka is not cooked yet, so the kitchen keeps its card although the bar is done with
  // the order.
  await cardOf(kitchen, order).waitFor();
  assert.deepEqual(await sandbox.receipts(9100), []);
});

journey(
  'what guests order is called out and on top once somebody has accepted it',
  async ({ sandbox, openApp }) => {
    const wall = await openApp({ as: 'cook', size: 'tablet' });
    await wall.tap('KDS');
    await wall.see(/Timer/);
    const callsOut = async () => (await wall.device.calls('speech.speak')).length;
    const dish = { name: 'Dal Makhani', quantity: 1, notes: 'Without butter' };
    // An order at the same table is far down on the board, and gets more dishes.
    const order = await sandbox.control<Order>('POST', 'guest/order', {
      via: 'table',
      tableNumber: '2',
      customerName: 'Meera',
      items: Array(12).fill(dish),
    });
    // Zero calls would be true at once, so polling proves nothing here. The pause gives a wrong
    // call time to come.
    await wall.page.waitForTimeout(2_000);
    assert.equal(await callsOut(), 0);

    const send = await signInElsewhere(sandbox, 'cashier');
    await send('PUT', `/orders/${order._id}/status`, { status: 'confirmed', acceptGuestQrAddOns: true });
    const button = cardOf(wall, order).getByRole('button', { name: 'Accept', exact: true });
    // Twelve lines of one order make one call. The place is in pixels from the top of the window,
    // and is null while the button is not shown.
    await eventually(async () => {
      const place = await button.boundingBox();
      assert.ok(place && place.y < 200, 'Its button must be in reach without scrolling.');
      assert.equal(await callsOut(), 1);
    });
    // One call is already there, so only a further pause can show that the order is not called out
    // twice.
    await wall.page.waitForTimeout(2_000);
    assert.equal(await callsOut(), 1);
  },
);

journey(
  'in a rush each tap counts for what was on the card, and for nothing else',
  async ({ sandbox, openApp }) => {
    await sandbox.control('PUT', 'data/orders', []);
    const wall = await openApp({ as: 'cook', size: 'tablet' });
    await wall.see('No pending kitchen orders');
    const till = await cashier(sandbox);
    const statusOf = async ({ _id }: Order) =>
      (await sandbox.orders()).find((order) => order._id === _id)!.items[0]!.status;
    const first = await till.order(TIKKA);
    let isRush = true;
    // Runs beside the taps without being awaited, and adds an order about every 400 ms, at most
    // 60, so that the board keeps changing under the finger.
    const rush = (async () => {
      for (let n = 0; isRush && n < 60; n += 1) {
        await till.order(TIKKA);
        await wall.page.waitForTimeout(400);
      }
    })();
    const card = cardOf(wall, first);
    await wall.page.getByRole('article').nth(3).waitFor();
    const accept = card.getByRole('button', { name: 'Accept' });
    // One burst may come to nothing while the cards move, so it is repeated as long as "Accept" is
    // there. A burst must not count twice: a further step would make the dish ready, and the check
    // for "preparing" below would fail.
    for (let tries = 0; await accept.isVisible(); tries += 1) {
      assert.ok(tries < 20, 'The card takes no taps.');
      await tapImpatiently(accept);
      await wall.rest();
    }
    // Must come before the wait for the loop, which would otherwise go on to its 60th order.
    isRush = false;
    await rush;
    // The board shows orders that come together up to a second later.
    await wall.page.waitForTimeout(1_000);
    await eventually(async () => assert.equal(await statusOf(first), 'preparing'));
    await press(wall, first, 'Ready');
    await card.waitFor({ state: 'detached' });
  },
);

journey('the only cook gets every dish, also of guests who have paid', async ({ sandbox, openApp }) => {
  const { send, others, moveTo } = await ownerOfCook(sandbox);
  // With the rest of the crew inactive, no other cook is left for the drink or the sweet, so all
  // three dishes must show on this one card.
  for (const { _id } of others) await send('PATCH', `/crew/${_id}`, { status: 'inactive' });
  await moveTo('Bar', 'Kitchen');
  const wall = await openApp({ as: 'cook', size: 'tablet' });
  await wall.see('Pending Orders');
  const till = await cashier(sandbox);
  const order = await till.orderAtTable(TIKKA, DRINK, SWEET);
  // The bill is settled before anybody cooks. Payment must not take the order off the board.
  await payElsewhere(sandbox, order._id);
  for (const { snapshotName } of order.items) {
    await cardOf(wall, order).getByText(`1 ${snapshotName} • Peanut allergy`).waitFor();
  }
  await press(wall, order, 'Accept');
  await cardOf(wall, order).getByText('PREPARING').waitFor();
  await press(wall, order, 'Ready');
  await cardOf(wall, order).waitFor({ state: 'detached' });
  await eventually(async () => {
    const { items } = (await sandbox.orders()).find(({ _id }) => _id === order._id)!;
    assert.ok(items.every(({ status }) => status === 'ready'));
  });
});

journey('a cook hears orders again on a tablet that somebody has muted', async ({ sandbox, openApp }) => {
  // Three settings each stand for silence here, and one tap on the switch has to bring the voice
  // back despite them.
  const muted = JSON.stringify({ state: { qrVoiceMuted: true, mode: 'silent', voiceLanguage: 'off' } });
  const storage = { 'tavolex-notification-preferences-v1': muted };
  const wall = await openApp({ as: 'cook', size: 'tablet', storage });
  await wall.see('Pending Orders');
  const till = await cashier(sandbox);
  await cardOf(wall, await till.order(TIKKA)).waitFor();
  await wall.tap('Printer');
  const voice = wall.page.getByRole('switch', { name: 'Voice Notification' });
  assert.equal(await voice.isChecked(), false);
  await voice.click();
  // Switching the voice on must not call out the order that is already on the board. Only the next
  // one is spoken.
  assert.deepEqual([await voice.isChecked(), await spoken(wall)], [true, []]);
  await till.order(TIKKA);
  await eventually(async () => assert.equal((await spoken(wall)).length, 1));
});

journey('a cook who wants quiet leaves the next cashier his voice', async ({ sandbox, openApp }) => {
  const tablet = await openApp({ as: 'cook', size: 'tablet' });
  await tablet.tap('Printer');
  await tablet.page.getByRole('switch', { name: 'Voice Notification' }).click();
  await tablet.tap('Profile');
  await tablet.tap('Logout');
  await tablet.signIn('cashier');
  await tablet.see('Outlet, Counter');
  const items = [{ name: 'Masala Dosa', quantity: 1 }];
  const order = { via: 'table', tableNumber: '2', customerName: 'Meera', items };
  await sandbox.control('POST', 'guest/order', order);
  // The device may be told of orders only some seconds after a sign-in: then it finds this one in the list.
  await eventually(async () => assert.match((await spoken(tablet)).join(), /Masala Dosa/), 20_000);
});

journey('a cook who is moved to the bar gets its orders and tickets', async ({ sandbox, openApp }) => {
  const tablet = await openApp({ as: 'cook', size: 'tablet', printers: { kitchen: 9101 } });
  await tablet.see('Pending Orders');
  // The tablet is already signed in when the cook is moved, so it has to learn of his new kitchen
  // while it runs.
  const { moveTo } = await ownerOfCook(sandbox);
  await moveTo('bar');
  const till = await cashier(sandbox);
  const drinks = await till.order(DRINK);
  await cardOf(tablet, drinks).waitFor();
  await eventually(async () => {
    // Before any paper is out, ticket is undefined. The empty text then fails the match, and the
    // check is tried again.
    const [ticket] = await sandbox.receipts(9101);
    assert.match(ticket?.text ?? '', new RegExp(drinks.items[0]!.snapshotName));
  }, 20_000);
  // The voice may still have to call the first order.
  await tablet.page.waitForTimeout(3000);
  const before = (await spoken(tablet)).length;
  const food = await till.order(TIKKA);
  // The drink is ordered after the food. Once its card is there, a missing card for the food means
  // that it was held back, not that it is late.
  await cardOf(tablet, await till.order(DRINK)).waitFor();
  await eventually(async () => assert.equal((await spoken(tablet)).length, before + 1));
  assert.equal(await cardOf(tablet, food).count(), 0);
});

journey(
  'on a new tablet a cook sets up her narrow printer, and the owner’s test reaches her',
  async ({ sandbox, openApp }) => {
    const tablet = await openApp({ as: 'cook', size: 'tablet', isNew: true });
    await tablet.tap('Set up printer');
    await tablet.tap('Scan Printers');
    await tablet.tap('Kitchen BT');
    await tablet.see('Disconnect');
    await tablet.tap('58mm');
    const till = await cashier(sandbox);
    await till.order(TIKKA);
    await eventually(async () => {
      const [ticket] = await sandbox.receipts(9101);
      assert.ok(ticket, 'The ticket must come out.');
      // The longest line must fill the 58mm setting exactly: a layout for wider paper would exceed
      // 32 characters, and a narrower one would fall short.
      assert.equal(Math.max(...ticket.text.split('\n').map(({ length }) => length)), 32);
    }, 20_000);
    await tablet.tap('KDS');
    const { send, cook } = await ownerOfCook(sandbox);
    await send('POST', `/crew/${cook._id}/send-test-notification`, {});
    await tablet.see('Test notification');
  },
);
