/*
 * Checks which paper comes out at the kitchen's printer, how often, and what it says, when several
 * devices could print the same order. Each journey empties the books of orders and print jobs,
 * opens devices with printers at chosen ports, and sells through the screens or as a guest through
 * the sandbox. The text that arrived at a port is the main evidence, and in some journeys the
 * state of the print jobs too. Tickets are counted from the start of a journey, so its steps must
 * keep their order.
 */
import assert from 'node:assert/strict';
import { seedId } from '@sandbox/core/seeding';
import type { Order } from '@sandbox/orders/types';
import {
  type App,
  addDish,
  addToTable,
  eventually,
  journey,
  reviewOrder,
  sendToKitchen,
  takeTable,
} from '../harness';
import { signInElsewhere } from '../harness/people';

const KITCHEN = 9101;
const printers = { billing: 9100, kitchen: KITCHEN } as const;

/**
 * Expects the header to stand at Counter. A device that is already at Dine-In would not show the
 * first label.
 */
async function openTables(app: App): Promise<void> {
  await app.tap('Outlet, Counter');
  await app.tap('Dine-In');
  await app.see('Select table');
}

/**
 * Takes a tile only if it has this exact name and also says "Pending". Clicking it therefore waits
 * until the guest's order has reached the device.
 */
const pendingTable = (app: App, name: string) =>
  app.page
    .locator('[aria-pressed]')
    .filter({ has: app.page.getByText(name, { exact: true }) })
    .filter({ hasText: 'Pending' });

const openTable = (app: App, name: string) => pendingTable(app, name).click();

journey('the kitchen cooks what staff accept, once, and nothing that a guest only writes', async (stage) => {
  const { sandbox, openApp } = stage;
  for (const books of ['orders', 'printJobs']) await sandbox.control('PUT', `data/${books}`, []);
  const [till, waiter] = await Promise.all([
    openApp({ as: 'cashier', size: 'tablet', printers }),
    openApp({ as: 'waiter', size: 'phone', printers }),
  ]);
  await Promise.all([till, waiter].map(openTables));
  const papers = async () => (await sandbox.receipts(KITCHEN)).map(({ text }) => text);
  const guestOrders = (tableNumber: string, customerNotes = '') =>
    sandbox.control<Order>('POST', 'guest/order', {
      ...{ via: 'table', tableNumber, customerName: 'Meera', customerNotes },
      items: [{ name: 'Masala Dosa', quantity: 1 }],
    });

  // The guest's note imitates a ticket, with a ruled line and a dish. On paper it must stay a
  // note: the rule is gone, the false dish gets a star, and only the dosa stands below the real
  // line.
  await guestOrders('2', `Peanut allergy\n${'-'.repeat(42)}\n 2 x Butter Chicken`);
  await openTable(waiter, 'T2');
  await waiter.tap('Print KOT now');
  await waiter.tap('Full order KOT');
  await eventually(async () => {
    const [text = ''] = await papers();
    assert.match(text, /NOTE\n\* Peanut allergy\n\* 2 x Butter Chicken\n-+\n 1 x Masala Dosa/);
  });
  await openTable(till, 'T2');
  await till.rest();
  await till.tap('Reject order');
  await till.tap('Kitchen is busy — can’t take this order now');
  await eventually(async () => {
    // Skips the first paper. A ticket for this order is already in the kitchen, so the rejection
    // has to print a second one that calls it off.
    const [, text = ''] = await papers();
    assert.match(text, /Table T2[\s\S]*CANCELLED - DO NOT PREPARE[\s\S]*1 x Masala Dosa/);
  });

  const { _id: orderId } = await guestOrders('3');
  await openTable(till, 'T3');
  await till.rest();
  await till.tap('Accept & print KOT');
  await till.see('Order accepted');
  // Wait until the other device knows that the order was accepted: what it shows as pending afterwards is the addition.
  await pendingTable(waiter, 'T3').waitFor({ state: 'detached' });
  const items = [{ name: 'Filter Coffee', quantity: 2 }];
  await sandbox.control('POST', 'guest/add-on', { orderId, items });
  await openTable(waiter, 'T3');
  await waiter.rest();
  await waiter.tap('Accept & print KOT');
  await waiter.see('Order accepted');
  // Four papers in all: the guest's order at T2, its cancellation, the order at T3 and its
  // addition. Both devices print at this port, so a duplicate from the other one would make five.
  await eventually(async () => assert.equal((await papers()).length, 4));
  const [first = '', added = ''] = (await papers()).slice(2);
  assert.match(first, /1 x Masala Dosa/);
  assert.match(added, /ADD-ON 1[\s\S]*2 x Filter Coffee/);
  assert.doesNotMatch(added, /Masala Dosa/);
});

journey('a ticket that brings nothing new says so, and keeps the order’s token', async (stage) => {
  const { sandbox, openApp } = stage;
  for (const books of ['orders', 'printJobs']) await sandbox.control('PUT', `data/${books}`, []);
  const [till, waiter] = await Promise.all([
    openApp({ as: 'cashier', size: 'tablet', printers }),
    openApp({ as: 'waiter', size: 'phone', printers }),
  ]);
  // Reduces a ticket to its mark and its dishes: a reprint with " 1 x Malai Kulfi" becomes [true,
  // '1 x Malai Kulfi'].
  const wordsOf = (text: string) => [
    /PRINTED AGAIN/.test(text),
    ...(text.match(/\d+ x .+/g) ?? []).map((line) => line.trim()),
  ];
  // Collects the token of each ticket. A size of 1 at the end means that the tickets of one order
  // do not differ in it.
  const tokens = new Set<string | undefined>();
  let seen = 0;
  // Waits for exactly one more paper than before: with two seen, it waits for a third and reads
  // index 2. Each printing step therefore needs its own call, or the count is off for the next.
  const nextPaper = async (...words: unknown[]) => {
    const { text } = await eventually(async () => {
      const papers = await sandbox.receipts(KITCHEN);
      assert.equal(papers.length, seen + 1);
      return papers[seen]!;
    });
    seen += 1;
    assert.deepEqual(wordsOf(text), words);
    tokens.add(/Token (\w+)/.exec(text)?.[1]);
  };

  await openTables(waiter);
  await takeTable(waiter, 'T1');
  await addDish(waiter, 'Malai Kulfi');
  await sendToKitchen(waiter);
  await nextPaper(false, '1 x Malai Kulfi');
  await openTables(till);
  // The till reprints what the waiter's phone sent. Nothing in it is new to the kitchen, so it
  // must carry the mark although this device did not print it before.
  await till.tap('Reprint KOT');
  await nextPaper(true, '1 x Malai Kulfi');
  await addToTable(waiter, 'T1');
  await addDish(waiter, 'Malai Kulfi');
  await sendToKitchen(waiter);
  await nextPaper(false, '1 x Malai Kulfi');
  await waiter.restart();
  await waiter.page
    .getByLabel(/^Tables/)
    .first()
    .click();
  await waiter.tap('Reprint KOT');
  // A full reprint adds up the two rounds, 1 + 1, where the ticket for the second round had only
  // the new one. The restart shows that this does not hang on the phone's memory.
  await nextPaper(true, '2 x Malai Kulfi');
  assert.equal(tokens.size, 1);

  // At the counter, the kitchen may get its ticket before the guest has paid.
  tokens.clear();
  await till.restart();
  // The till comes back from its restart at Dine-In, where it was before, so the label differs
  // from the one in openTables.
  await till.tap('Outlet, Dine-In');
  await till.tap('Counter');
  await addDish(till, 'Malai Kulfi');
  await till.page.getByRole('button', { name: /Review/ }).click();
  // The button says "Reprint" both times, but the first tap brings the kitchen its first ticket.
  // Only the second is marked as printed again.
  for (const isAgain of [false, true]) {
    await till.tap('More actions');
    await till.tap('Reprint KOT');
    await nextPaper(isAgain, '1 x Malai Kulfi');
  }
  await till.tap('Collect ₹78.75');
  await nextPaper(true, '1 x Malai Kulfi');
  assert.equal(tokens.size, 1);

  // The next guest orders a coffee before he pays: his second ticket brings only that.
  tokens.clear();
  await addDish(till, 'Malai Kulfi');
  await till.page.getByRole('button', { name: /Review/ }).click();
  await till.tap('More actions');
  await till.tap('Reprint KOT');
  await nextPaper(false, '1 x Malai Kulfi');
  // Leaves the review without payment, so that the coffee joins the same order and the token stays
  // the same.
  await till.page.keyboard.press('Escape');
  await addDish(till, 'Filter Coffee');
  await till.page.getByRole('button', { name: /Review/ }).click();
  await till.page.getByRole('button', { name: /^Collect/ }).click();
  await nextPaper(false, '1 x Filter Coffee');
  assert.equal(tokens.size, 1);
});

/**
 * Plays different parts: the barkeeper's kitchen printer, another till's billing printer, or a
 * till's own kitchen printer.
 */
const BAR = 9102;

journey('a till and a cook’s tablet at one printer: each dish is on one ticket there', async (stage) => {
  const { sandbox, openApp } = stage;
  for (const books of ['orders', 'printJobs']) await sandbox.control('PUT', `data/${books}`, []);
  // The third device gets no name because nobody taps on it. It is there to print the bar's
  // tickets.
  const [till, cook] = await Promise.all([
    openApp({ as: 'cashier', size: 'tablet', printers }),
    openApp({ as: 'cook', size: 'tablet', printers: { kitchen: KITCHEN } }),
    openApp({ as: 'barkeeper', size: 'tablet', printers: { kitchen: BAR } }),
  ]);
  const dishesAt = async (port: typeof KITCHEN | typeof BAR) =>
    (await sandbox.receipts(port)).map(({ text }) => text.match(/\d+ x .+/g)?.map((line) => line.trim()));
  // Waiting for a dish here makes sure that the cook's tablet knows of the order, and so had its
  // chance to print it a second time.
  const onBoard = (dish: string) => cook.page.getByRole('article').getByText(dish, { exact: false }).first();

  await cook.see('No pending kitchen orders');
  await addDish(till, 'Malai Kulfi');
  await addDish(till, 'Masala Chai');
  await reviewOrder(till);
  await till.page.getByText(/^Collect ₹/).click();
  await onBoard('Malai Kulfi').waitFor();

  await openTables(till);
  await takeTable(till, 'T1');
  await addDish(till, 'Masala Dosa');
  await sendToKitchen(till);
  await onBoard('Masala Dosa').waitFor();

  // The till has to print this ticket without the internet. The cook's tablet hears of the order
  // only after the line is back, when the paper is already out.
  await till.internet('off');
  await addToTable(till, 'T1');
  await addDish(till, 'Dal Makhani');
  await sendToKitchen(till);
  await eventually(async () => assert.equal((await sandbox.receipts(KITCHEN)).length, 3));
  await till.internet('on');
  await onBoard('Dal Makhani').waitFor();

  // Only when the cook's tablet has dealt with its tickets, nothing can come any more. It leaves the till some time.
  await eventually(async () => {
    const jobs = await sandbox.control<{ state: string }[]>('GET', 'data/printJobs');
    // Sorted, because only the states matter here: three closed jobs and one printed, next to the
    // four papers that are checked below.
    assert.deepEqual(jobs.map(({ state }) => state).sort(), ['CLOSED', 'CLOSED', 'CLOSED', 'PRINTED']);
  }, 60_000);
  assert.deepEqual(await dishesAt(KITCHEN), [
    ['1 x Malai Kulfi', '1 x Masala Chai'],
    ['1 x Masala Dosa'],
    ['1 x Dal Makhani'],
  ]);
  // The chai is on the till's kitchen ticket and on the bar's as well: a dish comes once at each
  // printer, not once in all.
  assert.deepEqual(await dishesAt(BAR), [['1 x Masala Chai']]);
});

journey('where one of two tills has a kitchen printer, guests’ tickets come out there', async (stage) => {
  const { sandbox, openApp } = stage;
  for (const books of ['orders', 'printJobs']) await sandbox.control('PUT', `data/${books}`, []);
  const tills = await Promise.all([
    openApp({ as: 'cashier', size: 'tablet', printers }),
    openApp({ as: 'cashier', size: 'tablet', printers: { billing: BAR } }),
  ]);
  // One that is still starting hears of guests later than the other.
  await Promise.all(tills.map((till) => till.settle()));
  const waiter = await signInElsewhere(sandbox, 'waiter');
  // Guests 0 to 7 come in pairs to tables 2 to 5, since 2 + (place >> 1) gives 2, 2, 3, 3 and so
  // on. The first of each pair orders at the table, the second through the store.
  const orders = Array.from({ length: 8 }, (_, place) => ({
    via: place % 2 ? 'store' : 'table',
    tableNumber: String(2 + (place >> 1)),
    customerName: `Guest ${place}`,
    items: [{ name: 'Masala Dosa', quantity: 1 }],
  }));
  for (const order of orders) {
    const { _id } = await sandbox.control<Order>('POST', 'guest/order', order);
    await waiter('PUT', `/orders/${_id}/status`, { status: 'confirmed' });
  }
  await eventually(async () => {
    const jobs = await sandbox.control<{ state: string }[]>('GET', 'data/printJobs');
    assert.deepEqual(
      jobs.map(({ state }) => state),
      Array(8).fill('PRINTED'),
    );
  }, 30_000);
  // Asks for the papers of all ports, so that a ticket at the second till's billing printer would
  // show up as "9102 Guest 3" and fail the comparison.
  const guests = (await sandbox.receipts()).map(({ port, text }) => `${port} ${/Guest \d/.exec(text)}`);
  // Sorting as text matches the order of the list because the guests have one digit. With more
  // than ten, "Guest 10" would come before "Guest 2", and the pattern would cut its number.
  assert.deepEqual(
    guests.sort(),
    orders.map(({ customerName }) => `${KITCHEN} ${customerName}`),
  );
});

journey(
  'a waiter without a printer: on a slow line the kitchen has his ticket within 15 s',
  async (stage) => {
    const { sandbox, openApp } = stage;
    for (const books of ['orders', 'printJobs']) await sandbox.control('PUT', `data/${books}`, []);
    // The till's kitchen printer is at another port, so a ticket at KITCHEN has to come from the
    // cook's tablet.
    const [waiter, till, cook] = await Promise.all([
      openApp({ as: 'waiter', size: 'phone' }),
      openApp({ as: 'cashier', size: 'tablet', printers: { billing: 9100, kitchen: BAR } }),
      openApp({ as: 'cook', size: 'tablet', printers: { kitchen: KITCHEN } }),
    ]);
    await cook.see('No pending kitchen orders');
    await openTables(waiter);
    await takeTable(waiter, 'T1');
    await addDish(waiter, 'Malai Kulfi');
    // Signs in before the line gets slow, like the waiter who has already filled his cart, so that
    // the delay weighs on the sending alone.
    const elsewhere = await signInElsewhere(sandbox, 'owner');

    await sandbox.fault({ path: '/*', times: 0, delayMs: 3_000 });
    const sale = { orderType: 'counter', items: [{ menuItem: seedId('dishes', 1), quantity: 1 }] };
    // Other sales keep coming during the wait. A failed one is ignored, and unref keeps the timer
    // from holding the process open.
    const timer = setInterval(() => void elsewhere('POST', '/orders', sale).catch(() => undefined), 8_000);
    timer.unref();
    await addDish(till, 'Masala Dosa');
    await reviewOrder(till);
    await till.page.getByText(/^Collect ₹/).click();
    // The clock starts before the waiter's tap, so the time includes his own slow request and not
    // just the way to the printer.
    const sentAtMs = Date.now();
    await sendToKitchen(waiter);
    // Counts by dish, because tickets for the other sales may come out at the same printer.
    const tickets = async () =>
      (await sandbox.receipts(KITCHEN)).filter(({ text }) => text.includes('Malai Kulfi'));
    // Waits longer than the 15 s allowed, so that a late ticket fails below with its measured time
    // and not as one that never came.
    await eventually(async () => assert.equal((await tickets()).length, 1), 30_000);
    const tookMs = Date.now() - sentAtMs;
    assert.ok(tookMs < 15_000, `It took ${tookMs} ms`);
    // The phone waits for news of the ticket for 10 s after the server's answer.
    await waiter.page.waitForTimeout(12_000);
    clearInterval(timer);
    // By now the phone's wait is over: it must not warn the waiter, and no second ticket may have
    // been printed to make up for the first.
    await waiter.seeNo(/may not have printed/);
    assert.equal((await tickets()).length, 1);
  },
);
