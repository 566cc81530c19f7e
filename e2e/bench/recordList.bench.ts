import type { Page } from 'playwright-core';
import { type Bench, type Measure, paintAfter, scrollThrough, slowDown } from './measure';

/** The head with the search field, and the records below it. */
const list = ':has(> * > * > input[placeholder^="Search PO"])';

async function timeSearch(page: Page): Promise<number[]> {
  const field = page.getByPlaceholder('Search PO number or supplier…');
  const times: number[] = [];
  await field.click();
  for (const word of ['rice', 'curd', 'tin', 'paneer']) {
    for (const letter of word.slice(0, 3)) {
      await page.waitForTimeout(700);
      times.push(await paintAfter(page, { event: 'input', place: list }, () => page.keyboard.press(letter)));
    }
    await page.waitForTimeout(700);
    await field.fill('');
  }
  return times;
}

/** 1,000 records of the kit's list, in a page of the gallery. */
export const bench: Bench = async ({ openApp }) => {
  const measures: Measure[] = [];
  for (const size of ['tablet', 'phone'] as const) {
    const app = await openApp({ size, path: '/?gallery' });
    await slowDown(app.page);
    await app.page.reload();
    await app.tap('Hub');
    await app.page.waitForTimeout(3000);
    measures.push(...(await scrollThrough(app.page, size)));
    measures.push(...(await scrollThrough(app.page, `${size}, very fast`, 400)));
    await app.page.reload();
    await app.tap('Hub');
    await app.page.waitForTimeout(3000);
    measures.push({
      what: `${size}: letter to the found records`,
      values: await timeSearch(app.page),
      goal: 100,
    });
    await app.close();
  }
  return measures;
};
