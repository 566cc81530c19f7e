/*
 * Measures the customer list with a long history behind it: pauses while somebody types into the
 * search, the opening of one customer with very many orders, and scrolling afterwards. The history
 * is made once, before the first device, and both sizes work on it. The last opened customer stays
 * on the screen, because the scrolling is measured there.
 */
import type { Page } from 'playwright-core';
import { type Bench, type Measure, paintAfter, scrollThrough, slowDown, timePauses } from './measure';

/** 10 new guests a day, and cashiers who type one number for everybody: 4,000 customers, one with 2,000 orders. */
const PAST_DAYS = 380;

/**
 * Gives back a function, because timePauses has to start watching before the typing begins.
 */
const typeSlowly = (page: Page) => async () => {
  const field = page.getByPlaceholder('Search name or phone');
  await field.click();
  for (const word of ['aditi', 'pinto', '90000010', 'अर्जुन']) {
    for (const letter of word) {
      // Puts the text in without key presses, which also works for letters that the keyboard
      // layout lacks.
      await page.keyboard.insertText(letter);
      // Words of odd length are typed faster: "aditi" with 250 ms between letters, "90000010" with
      // 500 ms.
      await page.waitForTimeout(word.length % 2 ? 250 : 500);
    }
    await page.waitForTimeout(1500);
    await field.fill('');
    await page.waitForTimeout(1000);
  }
};

export const bench: Bench = async ({ sandbox, openApp }) => {
  await sandbox.control('POST', 'reset', { pastDays: PAST_DAYS });
  const measures: Measure[] = [];
  for (const size of ['tablet', 'phone'] as const) {
    const app = await openApp({ as: 'owner', size });
    await slowDown(app.page);
    await app.page.reload();
    await app.tap('Menu');
    await app.tap('CRM');
    await app.page.getByRole('tab', { name: 'Customers', exact: true }).click();
    await app.page.waitForTimeout(5000);
    measures.push({
      what: `${size}: pauses while typing into the search`,
      values: await timePauses(app.page, typeSlowly(app.page)),
      goal: 100,
    });

    await app.type('Search name or phone', '9999999999');
    await app.see('Walk-in guest');
    await app.page.waitForTimeout(3000);
    const opened: number[] = [];
    for (let round = 0; round < 5; round += 1) {
      const card = app.page.getByText('Walk-in guest').filter({ visible: true }).last();
      opened.push(
        await paintAfter(app.page, { event: 'pointerup', place: '[aria-label="Tags"]' }, () =>
          card.click({ force: true }),
        ),
      );
      await app.page.waitForTimeout(2000);
      // Five openings need only four reloads. After the fifth the customer has to stay open for
      // scrollThrough.
      if (round === 4) break;
      await app.page.reload();
      await app.tap('Menu');
      await app.tap('CRM');
      await app.page.getByRole('tab', { name: 'Customers', exact: true }).click();
      await app.type('Search name or phone', '9999999999');
      await app.see('Walk-in guest');
      await app.page.waitForTimeout(3000);
    }
    measures.push({ what: `${size}: tap to the customer with 2,000 orders`, values: opened, goal: 1000 });
    measures.push(...(await scrollThrough(app.page, size, 400)));
    await app.close();
  }
  return measures;
};
