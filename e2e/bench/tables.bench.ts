/*
 * Measures how soon the dialog with the tables is filled after a tap, and how many of its tiles a
 * guest's order changes. The sandbox is laid out first, then one slowed app serves both parts. For
 * the first part the dialog must be closed before each round; for the second it stays open while
 * orders come in from outside the page.
 */
import type { Page } from 'playwright-core';
import type { Sandbox } from '../harness/sandbox';
import { type Bench, type Measure, paintAfter, slowDown } from './measure';

const ROUNDS = 10;
const FREE_TABLES = 13;
/** A half of them stand at tables of their own. */
const OPEN_ORDERS = 70;

/**
 * Has to stay two parts with one space between them: followEvent splits it there to use the second
 * part alone.
 */
const tile = '[role=dialog] [aria-pressed]';

async function layTables(sandbox: Sandbox): Promise<void> {
  await sandbox.control('POST', 'reset', { extraDishes: 927, openOrders: OPEN_ORDERS });
  for (let place = 1; place <= FREE_TABLES; place += 1) {
    // The F keeps these numbers apart from the plain 1, 2 and 3 at which the guests order later.
    await sandbox.control('POST', 'data/tables', { tableNumber: `${place}F`, name: `Table ${place}F` });
  }
}

async function timeOpening(page: Page): Promise<number[]> {
  const times: number[] = [];
  for (let round = 0; round < ROUNDS; round += 1) {
    const open = () => page.locator('[aria-label^="Tables"]').click();
    times.push(await paintAfter(page, { event: 'pointerup', place: tile }, open));
    // Wait for the work that follows the first picture.
    await page.waitForTimeout(2000);
    await page.locator('[role=dialog] [aria-label="Close"]').click();
    // paintAfter compares the text of the first tile with what it was before the tap. Only when
    // the old tiles are gone is that text empty; with a filled tile still there, the next round
    // might see no change and fail.
    await page.locator(tile).first().waitFor({ state: 'detached' });
  }
  return times;
}

/** How many tiles change on the screen when a guest orders at one of the tables, and when the last of them has. */
async function followEvent(page: Page, act: () => Promise<unknown>): Promise<{ tiles: number; ms: number }> {
  await page.evaluate((selector) => {
    // A set, so a tile that changes several times during one order still counts once.
    const changed = new Set<Element>();
    let lastAt = 0;
    const observer = new MutationObserver((records) => {
      for (const { target } of records) {
        const element = target instanceof Element ? target : target.parentElement;
        // A change inside a tile is traced up to the tile. If the change is reported at the parent
        // instead, as when a tile is added, the parent's first direct child that is a tile is
        // taken.
        const place =
          element?.closest(selector) ?? element?.querySelector(`:scope > ${selector.split(' ')[1]}`);
        if (!place) continue;
        changed.add(place);
        // The start is noted outside the page, so this needs the clock time; performance.now()
        // counts from the page's own beginning.
        lastAt = Date.now();
      }
    });
    observer.observe(document.body, {
      subtree: true,
      childList: true,
      characterData: true,
      attributes: true,
    });
    Object.assign(globalThis, { followed: { changed, at: () => lastAt } });
  }, tile);
  const beganAt = Date.now();
  await act();
  // The time in which changes are gathered. What a tile does later isn't counted.
  await page.waitForTimeout(2500);
  const { tiles, lastAt } = await page.evaluate(() => {
    const { followed } = globalThis as unknown as { followed: { changed: Set<Element>; at(): number } };
    return { tiles: followed.changed.size, lastAt: followed.at() };
  });
  return { tiles, ms: lastAt - beganAt };
}

export const bench: Bench = async ({ sandbox, openApp }) => {
  await layTables(sandbox);
  const app = await openApp({ as: 'cashier', size: 'tablet' });
  const { page } = app;
  await slowDown(page);
  await page.reload();
  await app.tap('Outlet, Counter');
  await app.tap('Dine-In');
  // The dialog is opened and closed once before timing, so the measured rounds don't include its
  // first opening.
  await page.locator(tile).first().waitFor();
  await page.waitForTimeout(3000);
  await page.locator('[role=dialog] [aria-label="Close"]').click();
  await page.locator(tile).first().waitFor({ state: 'detached' });
  const opening = await timeOpening(page);

  await page.locator('[aria-label^="Tables"]').click();
  // The tiles have to be drawn and at rest before an order is followed, or their own loading would
  // count as changes.
  await page.waitForTimeout(3000);
  const events: { tiles: number; ms: number }[] = [];
  for (const place of [1, 2, 3]) {
    const order = {
      via: 'table',
      tableNumber: `${place}`,
      customerName: 'Meera',
      items: [{ name: 'Masala Dosa', quantity: 1 }],
    };
    events.push(await followEvent(page, () => sandbox.control('POST', 'guest/order', order)));
  }
  await app.close();
  const measures: Measure[] = [
    { what: 'tap to the filled tables', values: opening, goal: 100 },
    { what: "a guest's order to its tile", values: events.map(({ ms }) => ms), goal: 1000 },
    {
      what: 'tiles that it changes',
      values: events.map(({ tiles }) => tiles),
      goal: 1,
      unit: '',
    },
  ];
  return measures;
};
