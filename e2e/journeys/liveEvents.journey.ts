import assert from 'node:assert/strict';
import type { Order } from '@sandbox/orders/types';
import { eventually, journey } from '../harness';

const ravi = { via: 'store', customerName: 'Ravi', items: [{ name: 'Masala Dosa', quantity: 1 }] };

journey('what guests and administrators send shows on every device, once', async ({ sandbox, openApp }) => {
  const [till, office] = await Promise.all([
    openApp({ as: 'cashier', size: 'tablet' }),
    openApp({ as: 'owner', size: 'phone' }),
  ]);
  await Promise.all([till.see(/quick picks/i), office.see(/quick picks/i)]);
  await sandbox.control('POST', 'guest/order', ravi);
  await Promise.all([till.see(/^Ravi · Token/), office.see(/^Ravi · Token/)]);

  await office.offline(true);
  await sandbox.control('POST', 'data/notifications', { title: 'Staff party', message: 'On Sunday.' });
  await office.offline(false);
  await office.tap('Notifications, 3 unread');
  await office.tap('Staff party');
  await office.tap('Mark all read');
  await office.seeNo('Mark all read');
  await eventually(async () => {
    assert.equal((await sandbox.requests({ method: 'PUT', path: '/notifications/read-all' })).length, 1);
  });
});

journey(
  'a tap on a guest’s notification opens the closed app at the orders',
  async ({ sandbox, openApp }) => {
    const app = await openApp({ as: 'cashier', size: 'phone' });
    await app.see(/quick picks/i);
    const order = await sandbox.control<{ _id: string }>('POST', 'guest/order', ravi);
    await app.kill();
    const tap = { action: 'view_order', orderId: order._id, printJobId: '', kotPayload: '', tableName: '' };
    await app.device.set('qrAction', tap).catch(() => {
      // There is no page that could hear of the tap, but it is kept for the start.
    });
    await app.start();
    await app.see(/Orders in view/);
    await app.see('Print bill');
  },
);

journey('odd orders leave the orders list and the cook’s board standing', async ({ sandbox, openApp }) => {
  const guestOrder = (customerName: string) =>
    sandbox.control<Order>('POST', 'guest/order', { ...ravi, customerName });
  const [odd, cooked] = [await guestOrder('Odd'), await guestOrder('Meera')];
  const dish = { snapshotName: 12, quantity: 1, price: 90, notes: 7, kitchenStation: 'kitchen' };
  const fields = { customerName: 4711, customerNotes: 5, customerPhone: 9000000001, items: [null, dish] };
  await sandbox.control('PATCH', `data/orders/${odd._id}`, fields);
  const accepted = { status: 'confirmed', sendToKitchen: true, items: [dish] };
  await sandbox.control('PATCH', `data/orders/${cooked._id}`, accepted);

  const [till, kitchen] = await Promise.all([
    openApp({ as: 'cashier', size: 'tablet' }),
    openApp({ as: 'cook', size: 'tablet' }),
  ]);
  await Promise.all([till.tap('Orders'), kitchen.tap('KDS')]);
  await Promise.all([till.see(/4711/), till.see(/Meera/), kitchen.see(`Order #${cooked.orderNumber}`)]);

  for (const order of [odd, cooked]) {
    const payload = { ...order, ...fields, customerName: '\u202E4712', updatedAt: '2099-01-01T00:00:00Z' };
    await sandbox.control('POST', 'emit', { room: 'all', event: 'orderUpdated', payload });
  }
  await till.see(/4712/);
  await kitchen.see(`Order #${cooked.orderNumber}`);
});
