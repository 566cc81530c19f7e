/*
 * Checks the restaurant's routes by sending requests as different people and reading the answers.
 * A bench is opened before each test, and each row of a table is a test of its own, while requests
 * within one test build on each other. Expected values such as Pune or the delivery charge of 30
 * come from seed.ts and have to change with it.
 */
import { type Bench, openBench } from '../testing/bench';

let bench: Bench;
beforeEach(async () => {
  bench = await openBench();
});

const [owner, office, manager, waiter] = [1, 2, 4, 6];

test.each([
  ['the name', { name: 'New' }, [owner]],
  ['payment by guests', { settings: { allowOnlinePayment: false } }, [owner]],
  ['stock keeping', { settings: { rawMaterialManagement: { enabled: false } } }, [owner]],
  ['the tax', { settings: { gstMode: 'inclusive' } }, [owner, office]],
  ['quick texts', { settings: { kotQuickTexts: ['Jain'] } }, [owner, office]],
  ['accepting guests by itself', { settings: { autoAcceptTableQrOrders: true } }, [owner, office, manager]],
  ['one allowed and one forbidden member', { name: 'New', settings: { gstMode: 'inclusive' } }, [owner]],
])('who may change %s', async (_what, change, allowed) => {
  // The order runs from the fewest rights to the most and matters: once a change is accepted,
  // sending it again changes nothing and needs no right. Starting with the owner would give the
  // waiter a 200 as well.
  for (const person of [waiter, manager, office, owner]) {
    const before = (await bench.as(owner).get('/restaurant')).text;
    const { status } = await bench.as(person).put('/restaurant', change);
    // The person is part of both sides, so a failure tells whose status was wrong.
    expect([person, status]).toEqual([person, allowed.includes(person) ? 200 : 403]);
    // A refusal must leave nothing half written. In the last row the office may change the tax but
    // not the name, so neither may be stored.
    if (status === 403) expect((await bench.as(owner).get('/restaurant')).text).toBe(before);
  }
});

test('sending everything back unchanged needs no right', async () => {
  // The bill's address may be one that was never written.
  await bench.as(owner).put('/restaurant', { businessAddress: '' });
  // The answer goes back whole, including members the view adds; none of them may count as a
  // change.
  const { data } = (await bench.as(waiter).get('/restaurant')).body;
  expect((await bench.as(waiter).put('/restaurant', data)).status).toBe(200);
});

test('settings are merged; lists are replaced', async () => {
  const { settings: before } = (await bench.as(owner).get('/restaurant')).body.data;
  // includeGST is expected to switch gstEnabled too. businessDayEnabled and nextBillNumber are
  // sent to show that they are ignored: the settings below keep their earlier values.
  const change = {
    includeGST: false,
    gstNumber: ' 27aaaaa0000a1z5 ',
    autopilot: { autoHideOutOfStock: true },
    kotQuickTexts: ['Jain'],
    businessDayEnabled: false,
    nextBillNumber: 'FAKE-1',
  };
  const { data } = (await bench.as(owner).put('/restaurant', { settings: change })).body;
  expect(data.settings).toEqual({
    ...before,
    gstEnabled: false,
    includeGST: false,
    autopilot: { autoHideOutOfStock: true, autoShowWhenStockAdded: true },
    kotQuickTexts: ['Jain'],
  });
  expect(data).toMatchObject({ includeGST: false, gstNumber: '27AAAAA0000A1Z5' });
});

// Coordinates are answered with the longitude first, the reverse of how they are sent. Half a
// position is refused, and so are 91, beyond the limit of 90, and words, which become NaN and fail
// each comparison.
test.each([
  [{ latitude: '18.5', longitude: '73.8' }, 200, [73.8, 18.5]],
  [{ latitude: '', longitude: '' }, 200, null],
  [{ latitude: '18.5' }, 400, undefined],
  [{ latitude: '18.5', longitude: '' }, 400, undefined],
  [{ latitude: '91', longitude: '73' }, 400, undefined],
  [{ latitude: 'north', longitude: 'east' }, 400, undefined],
])('the position %j', async (change, status, coordinates) => {
  const answer = await bench.as(owner).put('/restaurant', change);
  expect(answer.status).toBe(status);
  if (status === 200) expect(answer.body.data.location).toEqual(coordinates && { coordinates });
});

test('delivery settings take pincodes as one text and keep the day hours that were not sent', async () => {
  const sent = {
    address: '1 New Lane',
    latitude: '18.6',
    longitude: '73.9',
    onlineOrdering: {
      serviceablePincodes: ' 411038, ,411001',
      minOrderAmount: '150',
      businessHours: { sunday: { closed: true } },
    },
  };
  const { data } = (await bench.as(manager).put('/restaurant/online-ordering', sent)).body;
  expect(data).toMatchObject({ businessAddress: '1 New Lane', latitude: 18.6, city: 'Pune' });
  // The amount was sent as a text and comes back as a number. Sunday was sent with nothing but its
  // closed flag, so its hours show that the merge reaches inside a single day.
  expect(data.onlineOrdering).toMatchObject({
    serviceablePincodes: ['411038', '411001'],
    minOrderAmount: 150,
    deliveryCharge: 30,
    businessHours: {
      sunday: { open: '09:00', close: '22:00', closed: true },
      monday: { open: '09:00', close: '22:00', closed: false },
    },
  });
  const negative = { onlineOrdering: { deliveryCharge: -1 } };
  expect((await bench.as(manager).put('/restaurant/online-ordering', negative)).status).toBe(400);
  const late = { onlineOrdering: { businessHours: { friday: { close: '25:00' } } } };
  const { status, body } = await bench.as(manager).put('/restaurant/online-ordering', late);
  expect([status, body.message]).toEqual([400, 'Closing time on Friday is not valid.']);
});

test("the store page's dashboard counts today's guests and its links can be renewed", async () => {
  const dashboard = async () => (await bench.as(waiter).get('/online-ordering/dashboard')).body.data;
  const before = await dashboard();
  const { host, pathname } = new URL(before.store.qrCodeUrl);
  expect([host, pathname]).toEqual(['localhost', '/v1/create-qr-code/']);
  const order = { via: 'store', customerName: 'Nisha', items: [{ name: 'Masala Dosa', quantity: 2 }] };
  await bench.nobody.post('/__sandbox/guest/order', order);
  const after = await dashboard();
  // Compared with the count before, as the bench may already hold orders of today.
  expect(after.dashboard.ordersToday).toBe(before.dashboard.ordersToday + 1);
  // Two at ₹120 with 5 % tax.
  expect(after.dashboard.revenueToday - before.dashboard.revenueToday).toBe(252);
  const { data: store } = (await bench.as(manager).post('/online-ordering/regenerate')).body;
  expect(store.publicStoreUrl).not.toBe(before.store.publicStoreUrl);
  // Read once more to prove that the new link was stored and not just answered.
  expect((await dashboard()).store).toEqual(store);
});
