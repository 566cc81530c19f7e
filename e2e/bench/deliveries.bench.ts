/*
 * Walks once through receiving a delivery and records the pauses of each step. The steps build on
 * one another in the same open delivery, so they can't be reordered or run alone.
 */
import { type Bench, type Measure, slowDown, timePauses } from './measure';

/** A delivery of 30 lines on a cheap phone. */
export const bench: Bench = async ({ openApp }) => {
  const app = await openApp({ as: 'owner', size: 'smallPhone' });
  const { page } = app;
  const measures: Measure[] = [];
  // The wait at the end of each act belongs to the measurement: work that the app puts off until
  // after the tap is still caught.
  const measure = async (what: string, act: () => Promise<void>) =>
    measures.push({ what: `pauses ${what}`, values: await timePauses(page, act), goal: 100 });
  await slowDown(page);
  // Loads the app again with the slowdown in force.
  await page.reload();
  await app.tap('Menu');
  await app.tap('Purchase entry');
  await app.type('Search supplier or PO number…', '0028');
  await app.tap('Receive stock');
  await measure('while the goods open', async () => {
    await app.tap('Bill + stock');
    await app.see('Order items');
    await page.waitForTimeout(2_000);
  });
  await measure('after "Receive all pending"', async () => {
    await app.tap('Receive all pending');
    await page.waitForTimeout(1_500);
  });
  await measure('while a quantity is typed', async () => {
    await page.getByRole('textbox', { name: 'Received quantity, Butter' }).click();
    // Four key presses, the decimal point among them, with 300 ms after each.
    for (const letter of '1.25') {
      await page.keyboard.press(letter);
      await page.waitForTimeout(300);
    }
  });
  await measure('while plus and minus are pressed', async () => {
    for (let press = 0; press < 5; press += 1) {
      await page.getByRole('button', { name: 'Decrease quantity' }).nth(7).click();
      await page.waitForTimeout(300);
    }
  });
  return measures;
};
