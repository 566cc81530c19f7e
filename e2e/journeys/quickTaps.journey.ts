import assert from 'node:assert/strict';
import { mainRestaurantId } from '@sandbox/core/seeding';
import type { Order } from '@sandbox/orders/types';
import type { Locator } from 'playwright-core';
import { type App, eventually, journey, type Sandbox } from '../harness';
import type { Place } from '../harness/app';
import { signInElsewhere } from '../harness/people';

/* Cashiers know where the next button is, and don't wait until they see it. */

const PACES_MS = [200, 300, 400, 500];

const button = (app: App, name: string | RegExp) => app.page.getByRole('button', { name }).last();

/** Presses the buttons one after another without haste, and returns where they were. */
async function learn(app: App, steps: readonly Locator[]): Promise<Place[]> {
  const places: Place[] = [];
  for (const step of steps) {
    await app.rest();
    places.push(await app.placeOf(step));
    await step.click();
  }
  return places;
}

/** Finishes without haste what the quick taps have begun. */
async function finish(app: App, steps: readonly Locator[]): Promise<void> {
  // Playwright's own test of whether a button can be tapped would scroll what lies below a sheet.
  const canTap = async (step: Locator) =>
    (await step.isVisible()) &&
    (await step.evaluate((element) => {
      const { x, y, width, height } = element.getBoundingClientRect();
      return element.contains(document.elementFromPoint(x + width / 2, y + height / 2));
    }));
  let next = 0;
  while (next < steps.length - 1 && !(await canTap(steps[next]!))) next += 1;
  for (const step of steps.slice(next)) {
    await app.rest();
    await step.click();
  }
}

/**
 * Waits for the first button only, and then taps at the places where the others have been before. What isn't done after the
 * last tap is finished without haste.
 */
async function goQuickly(
  app: App,
  { steps, places: [, ...others] }: { steps: readonly Locator[]; places: readonly Place[] },
  everyMs: number,
  isDone: () => Promise<void>,
): Promise<void> {
  await app.settle();
  await app.tapBlindly([await app.placeOf(steps[0]!), ...others], everyMs);
  await app.rest();
  await app.settle();
  await isDone().catch(() => finish(app, steps));
  await eventually(isDone);
}

const inWords = ({ items, paymentMethod, paymentStatus }: Order) =>
  [...items.map((item) => `${item.quantity} x ${item.snapshotName}`), paymentStatus, paymentMethod].join(
    ', ',
  );

/**
 * Returns what lists the sales made from now on. Earlier orders aren't deleted, since the menu's quick picks follow from
 * them.
 */
async function openBooks(sandbox: Sandbox): Promise<() => Promise<string[]>> {
  const before = new Set((await sandbox.orders()).map(({ _id }) => _id));
  return async () =>
    (await sandbox.orders())
      .filter(({ _id, restaurantId }) => restaurantId === mainRestaurantId && !before.has(_id))
      .map(inWords);
}

for (const size of ['phone', 'tablet'] as const) {
  journey(
    `at the counter quick taps sell all that was chosen, or nothing (${size})`,
    async ({ sandbox, openApp }) => {
      const books = await openBooks(sandbox);
      const app = await openApp({ as: 'cashier', size });
      const [review, collect] = [
        button(app, /Review order and bill$/),
        button(app, /^(Collect|Charge|Request) ₹/),
      ];
      const pay = (method: RegExp) => [
        button(app, /^Add Malai Kulfi$/),
        review,
        button(app, method),
        collect,
      ];
      const half = [button(app, /^Add Paneer Tikka$/), button(app, 'Half · ₹140'), button(app, /^Add ₹/)];
      // On a phone "Card" lies where the button before it was, so a second tap could press it.
      const ways = [pay(/^UPI$/), pay(/^Card$/), [...half, review, collect]];
      const sold = [
        '1 x Malai Kulfi, paid, upi',
        '1 x Malai Kulfi, paid, card',
        '1 x Paneer Tikka (Half), paid, cash',
      ];
      const places: Place[][] = [];
      for (const steps of ways) places.push(await learn(app, steps));
      const wanted = [...sold];
      const isSold = async () => assert.deepEqual((await books()).toSorted(), wanted.toSorted());
      await eventually(isSold);
      for (const paceMs of PACES_MS) {
        for (const [index, steps] of ways.entries()) {
          wanted.push(sold[index]!);
          await goQuickly(app, { steps, places: places[index]! }, paceMs, isSold);
        }
      }
    },
    { limitMs: 240_000 },
  );

  journey(`of the next guest’s dishes all are sold, or none (${size})`, async ({ sandbox, openApp }) => {
    const app = await openApp({ as: 'cashier', size });
    const [kulfi, kebab] = [button(app, /^Add Malai Kulfi$/), button(app, /^Add Hara Bhara Kebab$/)];
    const steps = [
      kulfi,
      button(app, /Review order and bill$/),
      button(app, /^UPI$/),
      button(app, /^Request ₹/),
    ];
    // Where they are while nothing is ordered. On a phone, the bar with the total must not come up over the second one.
    await app.placeOf(kebab);
    const dishes = [await app.placeOf(kulfi), await app.placeOf(kebab)];
    const [, ...pay] = await learn(app, steps);
    for (const [delayMs, paceMs] of [
      [0, 300],
      [0, 500],
      [1000, 700],
      [1000, 800],
    ] as const) {
      await sandbox.control('DELETE', 'faults');
      await sandbox.fault({ path: '/orders', times: 0, delayMs });
      await app.settle();
      const books = await openBooks(sandbox);
      await learn(app, steps.slice(0, -1));
      await app.rest();
      await app.tapBlindly([pay.at(-1)!, ...dishes, ...pay], paceMs);
      await app.page.waitForTimeout(delayMs + 1000);
      await app.settle();
      const [first, ...next] = (await books()).toSorted((one, other) => one.length - other.length);
      assert.equal(first, '1 x Malai Kulfi, paid, upi');
      if (next.length > 0) assert.deepEqual(next, ['1 x Malai Kulfi, 1 x Hara Bhara Kebab, paid, upi']);
      // What is left in the order fails the next round, which begins with an empty one.
    }
  });

  journey(
    `two taps on one spot are one (${size})`,
    async ({ sandbox, openApp }) => {
      const books = await openBooks(sandbox);
      const app = await openApp({ as: 'cashier', size });
      // Where nothing new comes under the finger, two taps are two portions.
      await app.tapTwice(button(app, /^Add Malai Kulfi$/), 250);
      await app.see('2 items');
      for (const label of [/^Remove one Malai Kulfi$/, /^Remove (one )?Malai Kulfi/]) {
        await app.rest();
        await button(app, label).click();
      }
      for (const paceMs of PACES_MS) {
        await app.tapTwice(button(app, /^Add Chicken Seekh Kebab$/), paceMs);
        await app.rest();
        await button(app, /^Add Paneer Tikka$/).click();
        await button(app, 'Half · ₹140').click();
        // When this line is removed, the one below moves to its place.
        const remove = 'Remove Chicken Seekh Kebab';
        for (const name of [/^Add ₹/, /Review order and bill$/, remove, /^Collect ₹/]) {
          await app.tapTwice(button(app, name), paceMs);
        }
      }
      await eventually(async () =>
        assert.deepEqual(
          await books(),
          PACES_MS.map(() => '1 x Paneer Tikka (Half), paid, cash'),
        ),
      );
    },
    { limitMs: 240_000 },
  );

  journey(
    `at a table quick taps book the payment that was chosen, or none (${size})`,
    async (stage) => {
      const { sandbox } = stage;
      await sandbox.control('PUT', 'data/orders', []);
      const books = await openBooks(sandbox);
      const app = await stage.openApp({ as: 'cashier', size });
      const owner = await signInElsewhere(sandbox, 'owner');
      const tile = app.page
        .locator('[aria-pressed]')
        .filter({ has: app.page.getByText('T9', { exact: true }) });
      // Not always the same one, for the last one is chosen already.
      const ways = [/^UPI$/, /^Card$/].map((method) => [
        tile,
        button(app, 'Generate bill'),
        button(app, method),
        button(app, /^Collect ₹/),
      ]);
      const sold = ['2 x Masala Dosa, paid, upi', '2 x Masala Dosa, paid, card'];
      const wanted: string[] = [];
      const seat = async () => {
        const items = [{ name: 'Masala Dosa', quantity: 2 }];
        const guest = { via: 'table', tableNumber: '9', customerName: 'Meera', items };
        const { _id } = await sandbox.control<Order>('POST', 'guest/order', guest);
        await owner('PUT', `/orders/${_id}/status`, { status: 'confirmed' });
        await tile.filter({ hasText: /Occupied/ }).waitFor();
      };
      const isPaid = async () => assert.deepEqual((await books()).toSorted(), wanted.toSorted());
      const openTables = () => app.page.locator('[aria-label^="Tables"]').first().click();
      await app.tap('Outlet, Counter');
      await app.tap('Dine-In');
      const places: Place[][] = [];
      for (const [index, steps] of ways.entries()) {
        if (index > 0) await openTables();
        await seat();
        places.push(await learn(app, steps));
        wanted.push(sold[index]!);
        await eventually(isPaid);
      }
      for (const [round, paceMs] of PACES_MS.entries()) {
        const index = round % ways.length;
        await openTables();
        await seat();
        wanted.push(sold[index]!);
        await goQuickly(app, { steps: ways[index]!, places: places[index]! }, paceMs, isPaid);
      }
    },
    { limitMs: 240_000 },
  );
}
