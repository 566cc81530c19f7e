import assert from 'node:assert/strict';
import type { Order } from '@sandbox/orders/types';
import type { Purchase } from '@sandbox/procurement/types';
import { type App, journey } from '../harness';

const QUESTION = 'Leave without saving?';

const back = (app: App) => app.page.getByLabel(/^(Go back|Back)$/).last();

async function addIngredient(app: App, name: string): Promise<void> {
  await app.type('Search ingredients to add…', name);
  await app.page.getByRole('button', { name: new RegExp(`^${name}.*Add$`, 's') }).click();
}

/** Stays at first, though he taps twice, and leaves the second time. */
async function leave(app: App, isStill: () => Promise<void>): Promise<void> {
  await app.rest();
  await app.tapTwice(back(app), 200);
  await app.see(QUESTION);
  await app.tap('Cancel');
  await app.seeNo(QUESTION);
  await isStill();
  await back(app).click();
  await app.tap('Leave');
  await app.seeNo(QUESTION);
}

for (const size of ['phone', 'tablet'] as const) {
  journey(`a guest’s notification leaves the typed bill alone (${size})`, async ({ sandbox, openApp }) => {
    const app = await openApp({ as: 'owner', size });
    const order = await sandbox.control<Order>('POST', 'guest/order', {
      via: 'table',
      tableNumber: '4',
      customerName: 'Zara',
      items: [{ name: 'Masala Dosa', quantity: 2 }],
    });
    const tapNotification = () =>
      app.device.set('qrAction', {
        action: 'view_order',
        orderId: order._id,
        printJobId: '',
        tableName: 'T4',
        kotPayload: '',
      });
    const openForm = async () => {
      await app.tap('Menu');
      await app.tap('Purchase entry');
      await app.page.getByRole('tab', { name: /^Bills/ }).click();
      await app.tap('New purchase entry');
      await app.see('Inter-state (IGST)');
    };
    await openForm();
    await tapNotification();
    await app.see('×2 · ₹120 each');
    await app.tap('Done');

    await app.tap('Billing');
    await openForm();
    await addIngredient(app, 'Butter');
    await tapNotification();
    await app.see('T4');
    await app.see('It opens when you go to “Orders”.');
    await app.seeNo('It opens when you go to “Orders”.');
    await back(app).click();
    await app.see(QUESTION);
    await tapNotification();
    await app.see('It opens when you go to “Orders”.');
    await app.tap('Cancel');
    await app.type('Supplier name', 'Kothi Dairy');
    await app.tap('Save entry');
    await app.see('Purchase entry saved');
    await back(app).click();
    await back(app).click();
    await app.page.getByRole('button', { name: 'Orders', exact: true }).click();
    await app.see('×2 · ₹120 each');
  });
}

journey('whoever leaves typed lines is asked first, and after a save nobody is', async (stage) => {
  const { sandbox, openApp } = stage;
  const app = await openApp({ as: 'owner', size: 'smallPhone' });
  await app.tap('Menu');
  await app.tap('Purchase orders');
  await app.tap('Create purchase order');
  await back(app).click();
  await app.tap('Create purchase order');
  await addIngredient(app, 'Butter');
  await leave(app, () => app.see('Delete: Butter'));
  await app.tap('Create purchase order');
  await addIngredient(app, 'Butter');
  await app.page.getByRole('textbox', { name: 'Qty' }).fill('3');
  await app.page.getByRole('button', { name: 'Create PO', exact: true }).click();
  await app.tap('Not now');
  await app.see('Butter');
  assert.equal((await sandbox.control<Purchase[]>('GET', 'data/purchases')).at(-1)!.items.length, 1);
  await app.tap('Mark received');
  await app.tap('Stock only');
  await app.type('Received quantity, Butter', '2');
  await app.type('Received quantity, Butter', '');
  await back(app).click();
  await app.tap('Mark received');
  await app.tap('Stock only');
  await app.tap('Receive all pending');
  await leave(app, () => app.see('Update stock'));
  await app.tap('Mark received');
  await app.tap('Stock only');
  await app.tap('Receive all pending');
  await app.tap('Update stock');
  await app.page.getByRole('dialog').getByText('Update stock').click();
  await app.tap('Continue');
  await back(app).click();
  await app.see('Purchase insights');
  await back(app).click();

  await app.tap('Menu');
  await app.tap('Menu recipes');
  await app.type('Search dishes, categories…', 'paneer butter');
  await app.tap('Recipe complete');
  await app.type('Cream', '0.5');
  await leave(app, () => app.see('Save changes'));
  await app.tap('Recipe complete');
  await app.type('Cream', '0.04');
  await app.tap('Save changes');
  await app.see('Recipe saved');
  await app.see(/^Recipe cost/);
});
