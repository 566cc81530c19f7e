import type { Page } from 'playwright-core';
import { type Bench, type Measure, paintAfter, scrollThrough, slowDown, untilAllIsRead } from './measure';

const STARTS = 5;
const TAPS = 100;
const SEARCH_DELAY_MS = 280;

/** From the start of the page to the picture that shows the first dish with its plus. */
async function timeStart(page: Page): Promise<number> {
  await page.reload({ waitUntil: 'commit' });
  await page.waitForFunction(() => document.querySelector('[aria-label^="Add "]'), undefined, {
    polling: 'raf',
  });
  return page.evaluate(() => performance.now());
}

/** The part of the page that holds the total, on a phone and on a tablet. */
const total = ':has(> [aria-label="Review order and bill"])';
/** The part of the page that holds the dishes, with their number. */
const menu = ':has(> * > * > * > * > [aria-label^="Add "])';

/** Adds ten dishes again and again, as for a large party. */
async function timeTaps(page: Page): Promise<number[]> {
  const times: number[] = [];
  await page.locator('[aria-label^="Add "]').first().click();
  // "force" leaves out Playwright's own check of what lies under the finger, which would count as the app's work.
  for (let tap = 0; tap < TAPS; tap += 1) {
    const plus = page.locator('[aria-label^="Add "]').nth(tap % 4);
    times.push(
      await paintAfter(page, { event: 'pointerup', place: total }, () => plus.click({ force: true })),
    );
  }
  return times;
}

async function timeSearch(page: Page): Promise<number[]> {
  const field = page.getByPlaceholder('Search items or SKU…');
  const times: number[] = [];
  await field.click();
  const words = ['chicken', 'paneer', 'dal', 'masala'];
  for (const word of [...words, ...words, ...words]) {
    await field.fill('');
    for (const letter of word.slice(0, 3)) {
      await page.waitForTimeout(2 * SEARCH_DELAY_MS);
      const time = await paintAfter(page, { event: 'input', place: menu }, () => page.keyboard.press(letter));
      times.push(time - SEARCH_DELAY_MS);
    }
  }
  return times;
}

export const bench: Bench = async ({ sandbox, openApp }) => {
  await sandbox.control('POST', 'reset', { extraDishes: 927, openOrders: 200 });
  const measures: Measure[] = [];
  for (const size of ['tablet', 'phone'] as const) {
    const app = await openApp({ as: 'cashier', size });
    await app.see(/1,?000 items/).catch(() => undefined);
    await app.page.waitForTimeout(3000);
    await slowDown(app.page);

    const starts: number[] = [];
    for (let round = 0; round < STARTS; round += 1) {
      starts.push(await timeStart(app.page));
      await app.page.waitForTimeout(2000);
    }
    measures.push({ what: `${size}: start to the first dish`, values: starts, goal: 2000 });
    await untilAllIsRead(app.page);

    measures.push(...(await scrollThrough(app.page, size)));
    await app.page.reload();
    await untilAllIsRead(app.page);

    measures.push({ what: `${size}: tap to the total`, values: await timeTaps(app.page), goal: 50 });
    const found = await timeSearch(app.page);
    measures.push({ what: `${size}: letter to the found dishes`, values: found, goal: 50 });
    await app.close();
  }
  return measures;
};
