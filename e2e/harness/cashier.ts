import { drawPlate } from '@sandbox/menu/plate';
import type { Locator } from 'playwright-core';
import type { App } from './app';

/* What every cashier does all evening. */

/**
 * Adds a dish. It may be in the menu and among the quick picks, and its button has another name once the order holds it.
 */
export async function addDish(app: App, name: string, size?: string): Promise<void> {
  const plus = app.page.getByRole('button', { name: new RegExp(`^(Quick add|Add|Add one) ${name}$`) });
  await plus.first().click();
  if (!size) return;
  await app.tap(size);
  await inSheet(app, /^Add ₹/).click();
}

/** Opens the present order, of a table or of the counter. */
export async function reviewOrder(app: App): Promise<void> {
  await app.page.getByRole('button', { name: /Review order and bill$/ }).click();
}

export const inSheet = (app: App, text: string | RegExp): Locator =>
  app.page.getByRole('dialog').getByText(text, { exact: true });

/** Sends the order to the kitchen, after which the app shows all tables. */
export async function sendToKitchen(app: App): Promise<void> {
  await reviewOrder(app);
  await inSheet(app, 'Send to kitchen').click();
  await app.see('Select table');
}

/** Goes from all tables to the menu, for guests who have just sat down. */
export async function takeTable(app: App, table: string): Promise<void> {
  await inSheet(app, table).click();
  await app.page.getByText(new RegExp(`^Confirm — ${table} `)).click();
}

/** The same for a table that has ordered before. */
export async function addToTable(app: App, table: string): Promise<void> {
  await inSheet(app, table).click();
  await app.tap('Add more items');
  await app.seeNo('Select table');
}

/** Chooses a photo of a curry for the dish that is being edited. */
export async function addPhoto(app: App): Promise<void> {
  const chosen = app.page.waitForEvent('filechooser');
  await app.tap('Add photo');
  const buffer = await drawPlate(['curry', 0xb4541e], 7);
  await (await chosen).setFiles({ name: 'IMG 1.png', mimeType: 'image/png', buffer });
  await app.see('Remove photo');
}
