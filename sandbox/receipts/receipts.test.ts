/*
 * Follows one order's receipts through the changes of a restaurant's settings and checks which way
 * each one leaves. The steps build on each other: every send depends on the settings and receipts
 * left by the steps before it.
 */
import { mainRestaurantId, seedId } from '../core/seeding';
import { openBench } from '../testing/bench';

test('a receipt is sent once, by the server only where the restaurant may and wants to', async () => {
  const bench = await openBench();
  const send = async (clientDeliveryId: string, deliveryMode = 'cloud_api') => {
    const body = { clientDeliveryId, customerPhone: '919000000301', deliveryMode };
    const path = `/orders/${seedId('orders', 1051)}/receipt-delivery/whatsapp`;
    return (await bench.as(6).post(path, body)).body.data;
  };
  const settings = async (change: object) =>
    (await bench.as(4).put('/receipt-delivery/whatsapp/settings', change)).body.data;

  expect(await send('one', 'device_share')).toEqual({
    jobId: expect.any(String),
    deliveryMode: 'device_share',
  });
  // The device wants the cloud, but the restaurant is still set to `device_share`, so the receipt
  // falls back to it and `cloud` reports the failure.
  expect(await send('two')).toMatchObject({ deliveryMode: 'device_share', cloud: { success: false } });
  expect(await settings({ deliveryMode: 'cloud_api' })).toMatchObject({
    effectiveMode: 'cloud_api',
    settings: { enabled: true, deliveryMode: 'cloud_api' },
  });
  const sent = await send('three');
  expect(sent).toMatchObject({ deliveryMode: 'cloud_api', cloud: { success: true } });
  expect(await send('three')).toEqual(sent);
  // Four sends so far, but 'three' came twice and is stored once.
  expect(bench.world.receiptDeliveries.all(mainRestaurantId)).toHaveLength(3);

  const path = `/__sandbox/data/restaurants/${mainRestaurantId}`;
  await bench.nobody.patch(path, { receipts: { cloudApiEntitled: false } });
  // The setting still says `cloud_api`; without the entitlement it has no effect.
  expect(await send('four')).toMatchObject({ deliveryMode: 'device_share', cloud: { success: false } });
});
