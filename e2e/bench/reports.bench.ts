/*
 * Measures how soon a report appears after its first date is changed, and how evenly pictures
 * follow while its revenue counts up. Everything runs in one slowed app with a year of past data,
 * first for about a month and then for about a year. Each round prepares a watcher in the page,
 * then fills in the date, then collects what the watcher found.
 */
import { dayMs, localDate } from '@sandbox/core/time';
import type { Page } from 'playwright-core';
import { type Bench, type Measure, scrollThrough, slowDown } from './measure';

const ROUNDS = 5;

/**
 * From the last letter of a date to the picture with the report of the period, and how long each picture takes while its
 * revenue is counted up.
 */
async function timePeriod(page: Page, from: string): Promise<{ opened: number; frames: number[] }> {
  await page.evaluate(() => {
    const revenue = () => document.querySelector('[aria-label^="₹"]')?.getAttribute('aria-label');
    const before = revenue();
    let beganAt = 0;
    addEventListener('input', ({ timeStamp }) => (beganAt = timeStamp), { capture: true, once: true });
    const picture = () => new Promise<number>(requestAnimationFrame);
    // Starts to wait before the date is filled in. The promise is stored and not returned, because
    // evaluate would otherwise wait for a change that only the later fill brings about.
    const period = (async () => {
      // A missing revenue counts as still loading. The loop ends only at a label that differs from
      // the old one, so the new period must have another revenue.
      while (!revenue() || revenue() === before) await picture();
      await picture();
      const opened = performance.now() - beganAt;
      const frames: number[] = [];
      let last = performance.now();
      // The end is fixed once, one second after the report appeared, while `last` moves on with
      // each picture.
      for (const end = last + 1000; last < end; ) {
        await picture();
        const now = performance.now();
        frames.push(now - last);
        last = now;
      }
      return { opened, frames };
    })();
    Object.assign(globalThis, { period });
  });
  await page.getByLabel('From', { exact: true }).fill(from);
  return page.evaluate(
    () => (globalThis as unknown as { period: Promise<{ opened: number; frames: number[] }> }).period,
  );
}

export const bench: Bench = async ({ sandbox, openApp }) => {
  await sandbox.control('POST', 'reset', { pastDays: 365 });
  const measures: Measure[] = [];
  const app = await openApp({ as: 'owner', size: 'tablet' });
  await slowDown(app.page);
  await app.page.reload();
  await app.tap('Reports');
  await app.tap('Date range');
  await app.page.waitForTimeout(5000);
  for (const [period, days, goal] of [
    ['a month', 30, 1000],
    ['a year', 365, undefined],
  ] as const) {
    const opened: number[] = [];
    const frames: number[] = [];
    for (let round = 0; round < ROUNDS; round += 1) {
      // Each round starts a day earlier, for a month 30, 31, 32, 33 and 34 days ago, so the field
      // gets a new date every time.
      const time = await timePeriod(app.page, localDate(Date.now() - (days + round) * dayMs));
      opened.push(time.opened);
      frames.push(...time.frames);
    }
    measures.push({ what: `${period}: date to the report`, values: opened, goal });
    measures.push({ what: `${period}: pictures while it counts`, values: frames, goal: 100 });
    // Between its parts a report has room without a row.
    measures.push(...(await scrollThrough(app.page, period)).slice(0, 2));
  }
  return measures;
};
