import type { Page } from 'playwright-core';
import { type Bench, type Measure, paintAfter, slowDown } from './measure';

const ROUNDS = 5;
const SEARCH_DELAY_MS = 280;

/** From the start of the page to the picture that shows the first dish with its plus. */
async function timeStart(page: Page): Promise<number> {
  await page.reload({ waitUntil: 'commit' });
  await page.waitForFunction(() => document.querySelector('[aria-label^="Add "]'), undefined, {
    polling: 'raf',
  });
  return page.evaluate(() => performance.now());
}

/** What holds the total, on a phone and on a tablet. */
const total = ':has(> [aria-label="Review order and bill"])';
/** The dishes on the screen, and how many there are in all. */
const menu = ':has(> * > * > * > * > [aria-label^="Add "])';

/** More and more of ten dishes, as for a large party. */
async function timeTaps(page: Page): Promise<number[]> {
  const times: number[] = [];
  await page.locator('[aria-label^="Add "]').first().click();
  // "force" spares the page the browser driver's own look at what lies under the finger: it would count as the app's work.
  for (let tap = 0; tap < 4 * ROUNDS; tap += 1) {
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
  for (const word of ['chicken', 'paneer', 'dal', 'masala']) {
    await field.fill('');
    for (const letter of word.slice(0, 3)) {
      await page.waitForTimeout(2 * SEARCH_DELAY_MS);
      const time = await paintAfter(page, { event: 'input', place: menu }, () => page.keyboard.press(letter));
      times.push(time - SEARCH_DELAY_MS);
    }
  }
  return times;
}

/** Through the whole menu, a hand's breadth in each picture: how long each took, and how often a row was missing. */
function scroll(page: Page): Promise<{ frames: number[]; bare: number }> {
  return page.evaluate(async () => {
    const lists = [...document.querySelectorAll<HTMLElement>('div')].filter(
      (view) =>
        view.scrollHeight > view.clientHeight + 2000 && getComputedStyle(view).overflowY !== 'visible',
    );
    const list = lists.at(-1)!;
    const { left, top, width, height } = list.getBoundingClientRect();
    const frames: number[] = [];
    let bare = 0;
    list.scrollTop = 0;
    await new Promise((resolve) => setTimeout(resolve, 1000));
    let last = performance.now();
    while (list.scrollTop + list.clientHeight < list.scrollHeight - 200) {
      await new Promise(requestAnimationFrame);
      const now = performance.now();
      frames.push(now - last);
      last = now;
      list.scrollTop += 120;
      const under = document.elementFromPoint(left + width / 4, top + height / 2);
      if (under && under.clientHeight > 1000) bare += 1;
    }
    return { frames: frames.slice(1), bare };
  });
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
    for (let round = 0; round < ROUNDS; round += 1) {
      starts.push(await timeStart(app.page));
      await app.page.waitForTimeout(2000);
    }
    measures.push({ what: `${size}: start to the first dish`, values: starts, goal: 2000 });
    await app.page.waitForTimeout(5000);

    const { frames, bare } = await scroll(app.page);
    measures.push({ what: `${size}: pictures while scrolling`, values: frames, goal: 100 });
    const slow = frames.filter((time) => time > 100).length;
    measures.push({ what: `${size}: of these over 100 ms`, values: [slow], goal: 0, unit: '' });
    measures.push({ what: `${size}: of these without a row`, values: [bare], goal: 0, unit: '' });
    await app.page.reload();
    await app.page.waitForTimeout(5000);

    measures.push({ what: `${size}: tap to the total`, values: await timeTaps(app.page), goal: 50 });
    const found = await timeSearch(app.page);
    measures.push({ what: `${size}: letter to the found dishes`, values: found, goal: 50 });
    await app.close();
  }
  return measures;
};
