import { seedId } from '../core/seeding';
import { minuteMs } from '../core/time';
import { type Device, type LiveBench, openLiveBench } from '../testing/device';

/* Person 7 cooks in the kitchen and 8 at the bar; the sweets have nobody, so they come to the kitchen. */
const dishes = { kitchen: 1, bar: 21, sweets: 27 };

let bench: LiveBench;
let device: Device;

beforeAll(async () => {
  bench = await openLiveBench();
});
afterAll(() => bench.close());
beforeEach(async () => {
  await bench.nobody.post('/__sandbox/reset');
  device = await bench.device(4);
});

const lines = (...stations: (keyof typeof dishes)[]) =>
  stations.map((station) => ({ menuItem: seedId('dishes', dishes[station]), quantity: 1 }));

async function order(body: object): Promise<string> {
  const { status, body: reply } = await bench.as(5).post('/orders', body);
  expect([status, reply.message]).toEqual([200, undefined]);
  return reply.data._id;
}

/** The order's row on the board of a cook; undefined when it isn't there. */
const rowOf = async (cook: number, id: string, query = '') =>
  (await bench.as(cook).get(`/orders/list?hoursAgo=24&limit=200${query}`)).body.data.find(
    (row: { _id: string }) => row._id === id,
  );
const setStatus = (person: number, id: string, status: string) =>
  bench.as(person).put(`/orders/${id}/status`, { status });
/** How far the order is, and what the kitchen's and the bar's boards say of it. */
const standing = async (id: string) => [
  (await bench.as(5).get(`/orders/${id}`)).body.data.status,
  (await rowOf(7, id))?.status,
  (await rowOf(8, id))?.status,
];

test('two cooks work at one order, each at his own pace', async () => {
  const id = await order({
    orderType: 'dine-in',
    tableId: seedId('tables', 1),
    items: lines('kitchen', 'bar', 'sweets'),
  });
  expect(await standing(id)).toEqual(['confirmed', 'confirmed', 'confirmed']);
  await setStatus(7, id, 'preparing');
  expect(await standing(id)).toEqual(['preparing', 'preparing', 'confirmed']);
  await setStatus(7, id, 'ready');
  expect(await standing(id)).toEqual(['preparing', 'ready', 'confirmed']);
  expect(await rowOf(8, id, '&status=confirmed')).toMatchObject({ items: [{ status: 'pending' }] });
  await setStatus(8, id, 'ready');
  expect(await standing(id)).toEqual(['ready', 'ready', 'ready']);

  await bench.as(5).post(`/orders/${id}/add-items`, { items: lines('bar') });
  expect(await standing(id)).toEqual(['confirmed', 'ready', 'confirmed']);
  await setStatus(8, id, 'preparing');
  await setStatus(5, id, 'ready');
  expect(await standing(id)).toEqual(['ready', 'ready', 'ready']);
  await setStatus(5, id, 'served');
  await setStatus(7, id, 'ready');
  expect(await standing(id)).toEqual(['served', 'served', 'served']);
});

test('what nobody at its own station can cook is cooked in the kitchen', async () => {
  const id = await order({ orderType: 'counter', items: lines('bar', 'sweets') });
  const dishesOf = async (cook: number) => (await rowOf(cook, id))?.items.length;
  expect([await dishesOf(7), await dishesOf(8)]).toEqual([1, 1]);
  const switchOff = (cook: number) =>
    bench.as(1).patch(`/crew/${seedId('users', cook)}`, { status: 'inactive' });
  for (const cook of [8, 13]) await switchOff(cook);
  expect(await dishesOf(7)).toBe(2);
  await order({ orderType: 'counter', items: lines('bar') });
  expect((await device.events()).at(-1)?.[1]).toMatchObject({ kitchenStation: 'kitchen' });
  await setStatus(7, id, 'ready');
  expect((await bench.as(5).get(`/orders/${id}`)).body.data.status).toBe('ready');
});

test('a station hears on paper of what is taken off a ticket that it has printed', async () => {
  await bench.as(7).get('/orders/list');
  const id = await order({ orderType: 'counter', items: lines('kitchen', 'kitchen', 'bar') });
  const { _id: jobId, dispatchKey } = (
    await bench.as(7).get(`/print-jobs/pending?orderId=${id}`)
  ).body.data.find((job: { dispatchKey: string }) => job.dispatchKey.includes(':kitchen:'));
  await bench.as(7).post(`/print-jobs/${jobId}/success`, {});
  const { items } = (await bench.as(5).get(`/orders/${id}`)).body.data;
  const changes = [{ name: items[0].snapshotName, quantity: 1 }];
  await bench.nobody.post('/__sandbox/guest/request', { orderId: id, type: 'modify', changes });
  const { pendingCustomerRequest } = (await bench.as(5).get(`/orders/${id}`)).body.data;
  await bench.as(5).post(`/orders/${id}/requests/${pendingCustomerRequest.requestId}/accept`, {});
  const back = (await bench.as(7).get(`/print-jobs/pending?orderId=${id}`)).body.data.filter(
    (job: { kotType: string; dispatchKey: string }) =>
      job.kotType === 'CANCEL' && job.dispatchKey.startsWith('staff-kot:'),
  );
  expect(back).toMatchObject([{ payload: { items: [{ quantity: 1 }] } }]);
  // The button of the card prints what is to be cooked.
  expect((await rowOf(7, id)).dispatchKey).toBe(dispatchKey);
});

test('more of a dish that is being cooked is a line of its own', async () => {
  const items = [{ menuItem: 'custom-x', customName: 'Cake', price: 50, quantity: 1 }];
  const id = await order({ orderType: 'counter', items });
  await bench.as(5).put(`/orders/${id}/status`, { status: 'preparing' });
  const changes = [{ name: 'Cake', quantity: 3 }];
  await bench.nobody.post('/__sandbox/guest/request', { orderId: id, type: 'modify', changes });
  const { pendingCustomerRequest } = (await bench.as(5).get(`/orders/${id}`)).body.data;
  await bench.as(5).post(`/orders/${id}/requests/${pendingCustomerRequest.requestId}/accept`, {});
  expect((await bench.as(5).get(`/orders/${id}`)).body.data.items).toMatchObject([
    { quantity: 1, status: 'preparing' },
    { quantity: 2, status: 'pending', price: 50 },
  ]);
});

test('guests who pay before their food is ready get it', async () => {
  const items = lines('kitchen', 'bar');
  const id = await order({ orderType: 'dine-in', tableId: seedId('tables', 1), items });
  await bench.as(5).put(`/orders/${id}/mark-paid`, { paymentMethod: 'cash' });
  expect(await standing(id)).toEqual(['completed', 'confirmed', 'confirmed']);
  await setStatus(7, id, 'preparing');
  expect(await standing(id)).toEqual(['completed', 'preparing', 'confirmed']);
  await setStatus(7, id, 'ready');
  expect(await standing(id)).toEqual(['completed', 'completed', 'confirmed']);
  await bench.nobody.post('/__sandbox/clock', { advanceMs: 121 * minuteMs });
  expect(await standing(id)).toEqual(['completed', 'completed', 'completed']);
});

test('what arrives long after it was ordered was cooked from paper', async () => {
  const { now } = bench.world;
  await bench.as(7).get('/orders/list');
  /** Whether the kitchen is called for it, and whether it is on the board: unpaid, and once it is paid. */
  const after = async (minutes: number, kotPrinted: boolean, more: object = {}) => {
    const sent = { createdAt: now() - minutes * minuteMs, kotPrinted, items: lines('kitchen') };
    await device.events();
    const id = await order({ orderType: 'dine-in', tableId: seedId('tables', 1), ...sent, ...more });
    const isCalled = (await device.eventNames()).includes('kitchen:new-order');
    const tickets = (await bench.as(5).get(`/print-jobs/pending?orderId=${id}`)).body.data.length;
    expect(tickets).toBe(isCalled ? 1 : 0);
    const standsUnpaid = (await rowOf(7, id))?.status;
    await bench.as(5).put(`/orders/${id}/mark-paid`, { paymentMethod: 'cash' });
    return [isCalled, standsUnpaid, (await rowOf(7, id))?.status];
  };
  expect(await after(29, true)).toEqual([true, 'confirmed', 'confirmed']);
  expect(await after(31, true)).toEqual([false, 'confirmed', undefined]);
  expect(await after(119, false)).toEqual([true, 'confirmed', 'confirmed']);
  expect(await after(121, false)).toEqual([false, 'confirmed', undefined]);
  const forNow = { orderType: 'pre-order', scheduledAt: now() + 5 * minuteMs };
  expect(await after(300, true, forNow)).toEqual([true, 'confirmed', 'confirmed']);

  const id = await order({ orderType: 'dine-in', tableId: seedId('tables', 1), items: lines('kitchen') });
  const add = (minutes: number) => ({
    items: lines('kitchen'),
    createdAt: now() - minutes * minuteMs,
    kotPrinted: true,
  });
  await device.events();
  await bench.as(5).post(`/orders/${id}/add-items`, add(40));
  expect(await device.eventNames()).not.toContain('kitchen:new-order');
  await bench.as(5).post(`/orders/${id}/add-items`, add(20));
  expect(await device.eventNames()).toContain('kitchen:new-order');
  await bench.as(5).put(`/orders/${id}/mark-paid`, { paymentMethod: 'cash' });
  expect((await rowOf(7, id)).items).toHaveLength(2);
});

test('what a cook does counts for him, also while others still cook', async () => {
  const prepared = async () =>
    (await bench.as(1).get(`/crew/${seedId('users', 7)}/performance`)).body.data.ordersPreparedToday;
  const before = await prepared();
  const id = await order({ orderType: 'counter', items: lines('kitchen', 'bar') });
  await setStatus(7, id, 'ready');
  expect(await prepared()).toBe(before + 1);
});

test('a pre-order comes to the boards when it is due', async () => {
  const scheduledMs = bench.world.now() + 120 * minuteMs;
  const id = await order({ orderType: 'pre-order', items: lines('bar'), scheduledAt: scheduledMs });
  expect(await device.eventNames()).toEqual(['orderCreated']);
  const wait = (minutes: number) => bench.nobody.post('/__sandbox/clock', { advanceMs: minutes * minuteMs });
  const announced = async () =>
    (await device.events()).filter(
      ([name, payload]) => name === 'kitchen:new-order' && payload.orderId === id,
    );

  await wait(104);
  expect([await announced(), await rowOf(8, id)]).toEqual([[], undefined]);
  await wait(2);
  const createdAt = new Date(scheduledMs - 15 * minuteMs).toISOString();
  expect(await announced()).toMatchObject([[expect.any(String), { createdAt, kitchenStation: 'bar' }]]);
  expect(await rowOf(8, id)).toMatchObject({ createdAt, status: 'confirmed' });
  await wait(1);
  expect(await announced()).toEqual([]);

  // What is wanted within the time it takes comes at once.
  const soon = bench.world.now() + 5 * minuteMs;
  const hurried = await order({ orderType: 'pre-order', items: lines('bar'), scheduledAt: soon });
  expect(await device.eventNames()).toEqual(['orderCreated', 'kitchen:new-order']);
  const cancelled = await setStatus(5, hurried, 'cancelled');
  expect(cancelled.body.data.preOrderStatus).toBe('CANCELLED');
});

test('a station has tickets of its own while its cook is there, without any heartbeat', async () => {
  const ticketOf = async (items: object[]) => {
    const id = await order({ orderType: 'counter', items });
    return (await bench.as(5).get(`/print-jobs/pending?orderId=${id}`)).body.data.map(
      (job: { dispatchKey: string }) => job.dispatchKey.replace(id, 'order'),
    );
  };
  const wait = (seconds: number) => bench.nobody.post('/__sandbox/clock', { advanceMs: seconds * 1000 });
  const both = lines('kitchen', 'bar');
  expect(await ticketOf(both)).toEqual([]);

  await bench.as(7).get('/orders/list');
  expect(await ticketOf(both)).toEqual(['staff-kot:order:kitchen:1']);
  await wait(151);
  expect(await ticketOf(both)).toEqual([]);

  const { socket } = await bench.device(8);
  await wait(3600);
  expect(await ticketOf(both)).toEqual(['staff-kot:order:bar:1']);
  socket.close();
  while (bench.world.sessions.ofUser(seedId('users', 8)).some((one) => bench.world.presence.isThere(one))) {
    await new Promise((resolve) => setTimeout(resolve, 5));
  }
  expect(await ticketOf(both)).toEqual([]);
});

test('a station’s ticket tells on which printer its dishes come out anyway, unless they were ordered ahead', async () => {
  await bench.as(7).get('/orders/list');
  const sent = { items: lines('kitchen'), kotPrinter: 'tcp://kitchen:9100', kotPrinted: true };
  const onTickets = async (id: string) =>
    (await bench.as(5).get(`/print-jobs/pending?orderId=${id}`)).body.data.map(
      (job: Partial<typeof sent>) => [job.kotPrinter, job.kotPrinted],
    );
  const id = await order({ orderType: 'dine-in', tableId: seedId('tables', 1), ...sent });
  await bench.as(5).post(`/orders/${id}/add-items`, { ...sent, kotPrinted: undefined });
  expect(await onTickets(id)).toEqual([
    [sent.kotPrinter, undefined],
    [sent.kotPrinter, true],
  ]);

  const scheduledAt = bench.world.now() + 17 * minuteMs;
  const ahead = await order({ orderType: 'pre-order', scheduledAt, ...sent });
  // The cook stays there until it is due.
  const { socket } = await bench.device(7);
  await bench.nobody.post('/__sandbox/clock', { advanceMs: 3 * minuteMs });
  expect(await onTickets(ahead)).toEqual([[undefined, undefined]]);
  socket.close();
});

test('guests order sizes, and for later', async () => {
  const placed = await bench.nobody.post('/__sandbox/guest/order', {
    via: 'store',
    orderType: 'pre-order',
    customerName: 'Nisha',
    customerNotes: 'Call at the gate',
    scheduledAt: '2099-01-01T12:00:00Z',
    preOrderFulfillmentType: 'pickup',
    items: [{ name: 'Butter Chicken', size: 'Half', quantity: 1 }],
  });
  const { data } = placed.body;
  expect(data).toMatchObject({
    orderSource: 'pre_order',
    customerNotes: 'Call at the gate',
    scheduledAt: '2099-01-01T12:00:00.000Z',
    items: [{ snapshotName: 'Butter Chicken (Half)', status: 'pending' }],
  });
  const full = bench.world.dishes.everything().find(({ name }) => name === 'Butter Chicken')!;
  expect(data.items[0].price).toBe(full.variants.find(({ name }) => name === 'Half')!.price);
  await setStatus(5, data._id, 'confirmed');
  expect(await device.eventNames()).not.toContain('kitchen:new-order');
});
