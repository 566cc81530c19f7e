/*
 * Times the review of a cart with 40 lines, on a tablet and on a phone. The cart is handed to the
 * app as stored text, so no dish has to be tapped in first. Each round opens the sheet, adds one
 * to a dish and closes the sheet again, which gives one value for each of the two measures.
 */
import { type Bench, type Measure, paintAfter, slowDown, untilAllIsRead } from './measure';

const ROUNDS = 30;

/**
 * Place 5, for example, becomes "Dish 6 …" at 105, with quantity 1 + 5 % 3 = 3 and a note, which
 * every fifth line has.
 */
const lines = Array.from({ length: 40 }, (_, place) => ({
  menuItem: {
    _id: `custom-${place}`,
    name: `Dish ${place + 1} with a name of usual length`,
    price: 100 + place,
  },
  quantity: 1 + (place % 3),
  price: 100 + place,
  notes: place % 5 === 0 ? 'Less spicy' : '',
}));

const storage = {
  'tavolex-cart-storage': JSON.stringify({ state: { items: lines, orderType: 'counter' }, version: 0 }),
};

/** The order of a large party: opening it, and one more of a dish. */
export const bench: Bench = async ({ openApp }) => {
  const measures: Measure[] = [];
  for (const size of ['tablet', 'phone'] as const) {
    const app = await openApp({ as: 'cashier', size, storage });
    const { page } = app;
    const review = page.getByRole('button', { name: /Review order|Review & Bill/ }).last();
    await review.waitFor();
    await untilAllIsRead(page);
    await slowDown(page);
    // Lasts only until the page is loaded anew, so it comes after the last load.
    await page.evaluate('globalThis.__name = (named) => named');

    const openings: number[] = [];
    const changes: number[] = [];
    for (let round = 0; round < ROUNDS; round += 1) {
      const sheet = '[role=dialog]';
      openings.push(await paintAfter(page, { event: 'pointerup', place: sheet }, () => review.click()));
      // Lets the sheet come to rest, so that its opening isn't counted in the next time.
      await page.waitForTimeout(800);
      const plus = page.getByRole('dialog').getByRole('button', { name: 'Increase quantity' }).first();
      const total = '[role=dialog] [aria-label^="Collect"]';
      changes.push(await paintAfter(page, { event: 'pointerup', place: total }, () => plus.click()));
      await page.getByRole('button', { name: 'Close', exact: true }).click();
      await page.waitForTimeout(800);
    }
    measures.push({ what: `${size}: tap to the open order`, values: openings, goal: 100 });
    measures.push({ what: `${size}: one more to the total`, values: changes, goal: 50 });
    await app.close();
  }
  return measures;
};
