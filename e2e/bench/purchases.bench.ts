/*
 * Measures how long a slowed page can't react while somebody searches a long list of purchase
 * orders or returns to it, and how the list scrolls. The orders are multiplied in the sandbox
 * before an app opens. Each size then runs the same steps in one page without another reload, so
 * every step starts from what the one before has loaded.
 */
import type { Purchase } from '@sandbox/procurement/types';
import type { Page } from 'playwright-core';
import type { Sandbox } from '../harness/sandbox';
import { type Bench, type Measure, scrollThrough, slowDown, timePauses } from './measure';

const SEARCH = 'Search PO number or supplier…';

/** The sample's orders over and over again. */
async function fill(sandbox: Sandbox, count: number): Promise<void> {
  const sample = await sandbox.control<Purchase[]>('GET', 'data/purchases');
  const rows = Array.from({ length: count }, (_, place) => {
    const row = sample[place % sample.length]!;
    // Counts the full passes through the sample. With 30 sample orders, place 65 takes row 5 in
    // round 2 and is dated 180 days before it, so the copies spread into the past instead of
    // sharing one date.
    const round = Math.floor(place / sample.length);
    const createdAt = new Date(Date.parse(row.createdAt) - round * 90 * 86_400_000).toISOString();
    // The place, padded to 8 digits, replaces the end of the id: place 65 ends in 00000065.
    // Without it, copies of one row would share an id.
    return { ...row, _id: row._id.slice(0, 16) + String(place).padStart(8, '0'), createdAt };
  });
  await sandbox.control('PUT', 'data/purchases', rows);
}

async function type(page: Page, words: readonly string[]): Promise<void> {
  const field = page.getByPlaceholder(SEARCH);
  await field.click();
  for (const word of words) {
    for (const letter of word) {
      // Each letter arrives as an input of its own, so the search has to react to every one and
      // not just to the whole word.
      await page.keyboard.insertText(letter);
      await page.waitForTimeout(200);
    }
    await page.waitForTimeout(1_500);
    await field.fill('');
    await page.waitForTimeout(1_000);
  }
}

/** 1,000 orders. */
export const bench: Bench = async ({ sandbox, openApp }) => {
  await fill(sandbox, 1_000);
  const measures: Measure[] = [];
  for (const size of ['tablet', 'phone'] as const) {
    const app = await openApp({ as: 'owner', size });
    const { page } = app;
    // Each call puts a new array into the page, so pauses from an earlier step don't count in a
    // later one. The values begin with a 0 and are therefore never empty, even when nothing
    // paused.
    const measure = async (what: string, act: () => Promise<void>) =>
      measures.push({ what: `${size}: pauses ${what}`, values: await timePauses(page, act), goal: 100 });
    await slowDown(page);
    await page.reload();
    await app.tap('Menu');
    await app.tap('Purchase orders');
    await app.see('Purchase insights');
    await page.waitForTimeout(3_000);
    // What nobody has ordered is looked for on all pages.
    await measure('while the search loads all pages', async () => {
      await type(page, ['zinc']);
      await page.waitForTimeout(10_000);
    });
    await page.getByPlaceholder(SEARCH).fill('');
    await page.waitForTimeout(3_000);
    await measure('while typing, with 1,000 orders', () =>
      type(page, ['kothi', 'metro', '0000', 'annapurna']),
    );
    await measure('on the way back to 1,000 orders', async () => {
      await app.tap('Create purchase order');
      await page.waitForTimeout(2_000);
      await app.tap('Back');
      await page.waitForTimeout(4_000);
    });
    measures.push(...(await scrollThrough(page, size)));
    await app.close();
  }
  return measures;
};
