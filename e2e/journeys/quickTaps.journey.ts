import assert from 'node:assert/strict';
import type { Order } from '@sandbox/orders/types';
import type { Locator } from 'playwright-core';
import { type App, eventually, journey } from '../harness';
import type { Place } from '../harness/app';

/* Cashiers know where the next button is, and don't wait until they see it. */

const PACES_MS = [200, 300, 400, 500];

const button = (app: App, name: string | RegExp) => app.page.getByRole('button', { name }).last();

/** Presses them one after another at leisure, and tells where they were. */
async function learn(steps: readonly Locator[]): Promise<Place[]> {
  const places: Place[] = [];
  for (const step of steps) {
    await step.click({ trial: true });
    const { x, y, width, height } = (await step.boundingBox())!;
    places.push({ x: x + width / 2, y: y + height / 2 });
    await step.click();
  }
  return places;
}

const inWords = ({ items, paymentMethod, paymentStatus }: Order) =>
  [...items.map((item) => `${item.quantity} x ${item.snapshotName}`), paymentStatus, paymentMethod].join(
    ', ',
  );

for (const size of ['phone', 'tablet'] as const) {
  journey(`quick taps sell what was tapped, as it was paid, or nothing (${size})`, async (stage) => {
    const app = await stage.openApp({ as: 'cashier', size });
    const review = button(app, /Review order and bill$/);
    const [collect, upi] = [button(app, /^(Collect|Request) ₹/), button(app, 'UPI')];
    const places = await learn([button(app, 'Quick add Malai Kulfi'), review, upi, collect]);
    for (const paceMs of PACES_MS) {
      await app.see('Search items or SKU…');
      await app.settle();
      const known = new Set((await stage.sandbox.orders()).map(({ _id }) => _id));
      const sold = async () =>
        (await stage.sandbox.orders()).filter(({ _id }) => !known.has(_id)).map(inWords);
      await app.tapBlindly(places, paceMs);
      await app.page.waitForTimeout(1500);
      if ((await sold()).length === 0) {
        if (!(await upi.isVisible())) await review.click();
        await upi.click();
        await collect.click();
      }
      await eventually(async () => assert.deepEqual(await sold(), ['1 x Malai Kulfi, paid, upi']));
    }
  });
}
