import assert from 'node:assert/strict';
import { type App, addDish, eventually, inSheet, journey, sendToKitchen, takeTable } from '../harness';

/** Looks for the total, whatever stands before it in the same text. */
const seeTotal = (app: App, total: string) => app.see(new RegExp(`${total}$`));

for (const size of ['phone', 'tablet'] as const) {
  journey(`an order is found, sized and kept on a ${size}, with and without a network`, async (stage) => {
    const app = await stage.openApp({ as: 'cashier', size });
    await app.type('Search items or SKU…', 'tikka paneer');
    await app.seeNo('Malai Kulfi');
    await app.tap('Add Paneer Tikka');
    await app.tap('Full · ₹240');
    await app.tap('Add ₹240');
    await seeTotal(app, '₹240');

    await app.tap('Clear search');
    await app.page.getByRole('button', { name: /^Beverage/ }).click();
    await app.tap('Add Masala Chai');
    await seeTotal(app, '₹270');

    await app.offline(true);
    await app.restart();
    await seeTotal(app, '₹270');
    await app.type('Search items or SKU…', 'prawns');
    await app.tap('Mark available: Tandoori Prawns');
    await app.see('Changes will sync');
    await app.tap('Add Tandoori Prawns');
    await seeTotal(app, '₹690');

    await app.offline(false);
    await eventually(async () => {
      const saved = await stage.sandbox.requests({ method: 'PUT', path: '/menu/*' });
      assert.equal(saved.length, 1);
    }, 30_000);
    await app.restart();
    await app.type('Search items or SKU…', 'prawns');
    await app.see('1 in order');
  });
}

journey('a phone names its table, and the search ends with the ticket', async ({ openApp }) => {
  const app = await openApp({ as: 'cashier', size: 'smallPhone', printers: { kitchen: 9101 } });
  await app.tap('Outlet, Counter');
  await inSheet(app, 'Dine-In').click();
  await takeTable(app, 'T1');
  await app.see('T1 · No items yet');
  await app.page.getByRole('button', { name: /^Beverage/ }).click();
  await app.type('Search items or SKU…', 'kulfi');
  await app.tap('Clear filters');
  await addDish(app, 'Malai Kulfi');
  await sendToKitchen(app);
  await app.tap('Close');
  await app.see('QUICK PICKS');
});

journey('a dish whose ingredient came on another device is back on sale at a tap', async (stage) => {
  const app = await stage.openApp({ as: 'cashier', size: 'tablet' });
  await app.type('Search items or SKU…', 'Mango Shake');
  await app.see('Mark available');
  await stage.sandbox.control('PATCH', 'data/materials/5a1100000000000000000013', { currentStock: 5000 });
  await app.tap('Mark available');
  await app.tap('Add Mango Shake');
  await seeTotal(app, '₹110');
});
