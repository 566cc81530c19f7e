/*
 * Measures the ingredient list with far more records than the sample has. The sample's rows are
 * first multiplied in the sandbox; then each device size scrolls, loads the page again and
 * searches. The search is measured twice: letter by letter until the list is painted, and as the
 * pauses during fluent typing.
 */
import type { Material, Movement } from '@sandbox/stock/types';
import type { Page } from 'playwright-core';
import type { Sandbox } from '../harness/sandbox';
import { type Bench, type Measure, paintAfter, scrollThrough, slowDown } from './measure';

const SEARCH = 'Search ingredient, SKU or supplier';
/** The head with the search field, and the ingredients below it. */
const list = ':has(> * > * > * > * > input[placeholder^="Search ingredient"])';

async function timeSearch(page: Page): Promise<number[]> {
  const field = page.getByPlaceholder(SEARCH);
  const times: number[] = [];
  await field.click();
  for (const word of ['paneer', 'oil', 'water', 'rice']) {
    // Three letters of each of the four words make twelve values.
    for (const letter of word.slice(0, 3)) {
      await page.waitForTimeout(1_000);
      times.push(await paintAfter(page, { event: 'input', place: list }, () => page.keyboard.press(letter)));
    }
    await page.waitForTimeout(700);
    await field.fill('');
  }
  return times;
}

/** How long the app was busy at a stretch while somebody typed words in one go, and until the record beside was there. */
async function timePauses(page: Page): Promise<number[]> {
  const field = page.getByPlaceholder(SEARCH);
  // The browser reports only tasks of at least 50 ms here. The list hangs on the page's global
  // object so that the later evaluate can read it; a reload in between would lose it.
  await page.evaluate(() => {
    const busy: number[] = [];
    new PerformanceObserver((list) =>
      busy.push(...list.getEntries().map(({ duration }) => duration)),
    ).observe({
      type: 'longtask',
    });
    Object.assign(globalThis, { busy });
  });
  for (const word of ['paneer', 'oil', 'water', 'rice']) {
    await field.click();
    await page.keyboard.type(word, { delay: 180 });
    await page.waitForTimeout(2_000);
    // Clears the field with keys while the observer goes on, so the return to the full list counts
    // too.
    await page.keyboard.press('ControlOrMeta+A');
    await page.keyboard.press('Backspace');
    await page.waitForTimeout(2_000);
  }
  const busy = await page.evaluate(() => (globalThis as unknown as { busy: number[] }).busy);
  // The zero gives the table a figure when there was no long task; an empty list would show NaN
  // and miss the goal.
  return [0, ...busy];
}

/** The sample's ingredients and movements over and over again. */
async function fill(sandbox: Sandbox, name: string, count: number): Promise<void> {
  const sample = await sandbox.control<(Material & Movement)[]>('GET', `data/${name}`);
  const rows = Array.from({ length: count }, (_, place) => {
    // With a sample of 50 rows, place 120 takes row 20 in round 2.
    const row = sample[place % sample.length]!;
    const round = Math.floor(place / sample.length);
    if (round === 0) return row;
    // Replaces characters 10 to 13 of the id, so its length stays: round 2 writes "fff2", round 12
    // "ff12". Ids of the sample that differ only in these four characters would collide.
    const _id = `${row._id.slice(0, 10)}${String(round).padStart(4, 'f')}${row._id.slice(14)}`;
    return {
      ...row,
      _id,
      ...(row.name && { name: `${row.name} ${round}`, name_en: `${row.name} ${round}` }),
    };
  });
  await sandbox.control('PUT', `data/${name}`, rows);
}

/** 400 ingredients and 5,000 movements. */
export const bench: Bench = async ({ sandbox, openApp }) => {
  await fill(sandbox, 'materials', 400);
  await fill(sandbox, 'movements', 5_000);
  const measures: Measure[] = [];
  for (const size of ['tablet', 'phone'] as const) {
    const app = await openApp({ as: 'owner', size });
    const open = async () => {
      await app.tap('Menu');
      await app.tap('Ingredients');
      // Also proves that the app shows the multiplied list and not the sample.
      await app.see('400 Items');
      await app.page.waitForTimeout(3000);
    };
    await slowDown(app.page);
    await app.page.reload();
    await open();
    measures.push(...(await scrollThrough(app.page, size)));
    await app.page.reload();
    await open();
    measures.push({
      what: `${size}: letter to the found ingredients`,
      values: await timeSearch(app.page),
      goal: 100,
    });
    measures.push({ what: `${size}: pauses while typing`, values: await timePauses(app.page), goal: 100 });
    await app.close();
  }
  return measures;
};
