import { seedId } from '../core/seeding';
import type { Caller } from '../testing/bench';
import { type Device, type LiveBench, openLiveBench } from '../testing/device';

let bench: LiveBench;
let device: Device;
let waiter: Caller;

beforeAll(async () => {
  bench = await openLiveBench();
});
afterAll(() => bench.close());
beforeEach(async () => {
  await bench.nobody.post('/__sandbox/reset');
  device = await bench.device(4);
  waiter = bench.as(6);
});

const table = (number: number) => seedId('tables', number);
const sent = (dish: number, quantity = 1) => ({ menuItem: seedId('dishes', dish), quantity });
const order = (number: number) => seedId('orders', number);

/** The reply's order, and what devices were told of it. */
async function done(reply: ReturnType<Caller['get']>, status = 200) {
  const { status: answered, body } = await reply;
  expect([answered, body.message]).toEqual([status, status === 200 ? undefined : expect.any(String)]);
  return { data: body.data, code: body.code, told: await device.eventNames() };
}

const setStatus = (id: string, status: string, more: object = {}) =>
  done(waiter.put(`/orders/${id}/status`, { status, ...more }));
const guest = (control: string, body: object) => done(bench.nobody.post(`/__sandbox/guest/${control}`, body));
const read = async (id: string) => (await waiter.get(`/orders/${id}`)).body.data;
const rowOf = async (number: number) =>
  (await waiter.get('/tables')).body.data.find((row: { _id: string }) => row._id === table(number));

const guestTicket = ['kotPrintRequested', 'qrKotJobReady'];
const addOnTicket = ['orderAddOn', ...guestTicket];
const toKitchen = 'kitchen:new-order';

test('a counter sale goes through the kitchen once', async () => {
  const body = {
    clientOrderId: 'sale-1',
    orderType: 'counter',
    items: [{ ...sent(18, 2), name: 'Masala Dosa', price: 120 }, sent(21)],
    paymentMethod: 'cash',
    paymentStatus: 'paid',
    totalAmount: 283.5,
    skipStockDeduction: true,
  };
  const created = await done(waiter.post('/orders', body));
  expect(created.told).toEqual(['orderCreated', toKitchen, toKitchen]);
  expect(created.data).toMatchObject({
    orderNumber: '1063',
    billNumber: expect.stringMatching(/^INV-\d{8}-001063$/),
    status: 'confirmed',
    isPaid: true,
    subtotal: 270,
    taxAmount: 13.5,
    totalAmount: 283.5,
  });

  const again = await done(waiter.post('/orders', { ...body, totalAmount: 1 }));
  expect(again).toMatchObject({ data: { _id: created.data._id, totalAmount: 283.5 }, told: [] });

  const { _id } = created.data;
  expect((await setStatus(_id, 'preparing')).told).toEqual(['orderUpdated']);
  expect((await setStatus(_id, 'confirmed')).data.status).toBe('preparing');
  expect((await setStatus(_id, 'preparing')).told).toEqual([]);
  expect((await setStatus(_id, 'completed')).told).toEqual(['orderUpdated']);
  expect((await done(waiter.put(`/orders/${_id}/status`, { status: 'cancelled' }), 409)).told).toEqual([]);
});

test('a takeaway is paid when it is fetched', async () => {
  const created = await done(waiter.post('/orders', { orderType: 'takeaway', items: [sent(17, 2)] }));
  expect(created.data).toMatchObject({ totalAmount: 588, isPaid: false, billNumber: expect.any(String) });
  const pay = (clientPaymentId: string) =>
    done(waiter.put(`/orders/${created.data._id}/mark-paid`, { paymentMethod: 'upi', clientPaymentId }));
  const paid = await pay('p1');
  expect(paid.told).toEqual(['orderUpdated']);
  // Nobody has cooked it yet.
  expect(paid.data).toMatchObject({
    status: 'confirmed',
    paymentMethod: 'upi',
    billNumber: created.data.billNumber,
  });
  expect((await pay('p1')).told).toEqual([]);
  expect((await pay('p2')).told).toEqual([]);
});

test('a takeaway that nobody fetches is cancelled without calling the kitchen, unless somebody has paid', async () => {
  const make = async () => {
    const body = { orderType: 'takeaway', items: [sent(17, 2)] };
    const { _id } = (await done(waiter.post('/orders', body))).data;
    await setStatus(_id, 'completed');
    return _id;
  };
  const stock = () => bench.world.materials.everything().map(({ currentStock }) => currentStock);
  const forgotten = await make();
  const before = stock();
  const cancelled = await setStatus(forgotten, 'cancelled');
  expect(cancelled.data).toMatchObject({ status: 'cancelled', isPaid: false });
  expect(cancelled.told).toEqual(['orderUpdated', 'orderCancelled']);
  expect(stock()).toEqual(before);
  await done(waiter.put(`/orders/${forgotten}/mark-paid`, { paymentMethod: 'cash' }), 409);

  const fetched = await make();
  await done(waiter.put(`/orders/${fetched}/mark-paid`, { paymentMethod: 'cash' }));
  await done(waiter.put(`/orders/${fetched}/status`, { status: 'cancelled' }), 409);
  expect(await read(fetched)).toMatchObject({ status: 'completed', isPaid: true });
});

test('a table takes one order, which grows until it is paid', async () => {
  const body = { orderType: 'dine-in', tableId: table(1), items: [sent(1), sent(14, 2)] };
  const created = await done(waiter.post('/orders', body));
  expect(created.told).toEqual(['orderCreated', toKitchen]);
  expect(created.data).toMatchObject({ totalAmount: 350, taxAmount: 0, billNumber: null });
  const { _id } = created.data;

  const second = await done(waiter.post('/orders', body), 409);
  expect(second).toMatchObject({ code: 'TABLE_HAS_OPEN_ORDER', told: [] });

  await setStatus(_id, 'ready');
  // Unpaid, it keeps its table.
  expect((await setStatus(_id, 'completed')).data).toMatchObject({
    status: 'served',
    fulfillmentStage: 'packed',
  });
  const longer = await done(waiter.post(`/orders/${_id}/add-items`, { items: [sent(14), sent(21)] }));
  expect(longer.told).toEqual(['orderUpdated', 'orderAddOn', toKitchen, toKitchen]);
  expect(longer.data).toMatchObject({ status: 'confirmed', version: 2, totalAmount: 435 });
  expect(longer.data.items).toHaveLength(4);
  expect(longer.data.lastPrintedItems).toHaveLength(4);
  expect(await rowOf(1)).toMatchObject({ activeOrderCount: 1, currentOrder: { _id } });

  const paid = await done(waiter.put(`/orders/${_id}/mark-paid`, { paymentMethod: 'cash' }));
  expect(paid.told).toEqual(['orderUpdated']);
  expect(paid.data).toMatchObject({ status: 'completed', billNumber: expect.stringMatching(/001063$/) });
  expect(await rowOf(1)).toMatchObject({ activeOrderCount: 0, currentOrder: null });
  await done(waiter.post(`/orders/${_id}/add-items`, { items: [sent(14)] }), 409);
});

test('guests who share a table have an order each', async () => {
  await bench.as(1).put('/restaurant', { settings: { qrOrderMode: 'SHARED_SEATING' } });
  const body = { orderType: 'dine-in', tableId: table(1), items: [sent(21)] };
  const first = await done(waiter.post('/orders', body));
  const second = await done(waiter.post('/orders', body));
  expect(second.data._id).not.toBe(first.data._id);
  await guest('order', {
    via: 'table',
    tableNumber: '1',
    customerName: 'Ira',
    items: [{ name: 'idli sambar', quantity: 1 }],
  });
  expect(await rowOf(1)).toMatchObject({
    activeOrderCount: 3,
    currentOrder: { _id: second.data._id },
    pendingCustomerQrOrder: { customerName: 'Ira' },
  });

  const free = (more: object, status = 200) =>
    done(waiter.post(`/tables/${table(1)}/free`, { skipBill: true, ...more }), status);
  expect((await free({}, 400)).told).toEqual([]);
  const freed = await free({ orderId: second.data._id });
  expect(freed.told).toEqual(['orderUpdated', 'orderCancelled', ...guestTicket]);
  expect(freed.data).toMatchObject({ activeOrderCount: 2, currentOrder: { _id: first.data._id } });
  await free({ orderId: second.data._id }, 400);
});

test('a guest at a table orders, staff accept, the guest adds', async () => {
  const placed = await guest('order', {
    via: 'table',
    tableNumber: '1',
    customerName: 'Ravi',
    items: [{ name: 'Masala Dosa', quantity: 2 }],
  });
  expect(placed.told).toEqual(['orderCreated', 'guestTableQrAwaitingAcceptance']);
  const { _id } = placed.data;
  expect(placed.data).toMatchObject({ createdBy: null, sendToKitchen: false, totalAmount: 240 });
  expect(await setStatus(_id, 'pending')).toMatchObject({ data: { status: 'pending' }, told: [] });

  // Two devices accept by themselves, each with the same fixed key.
  const accept = (person: number, withAddOn = false) =>
    bench
      .as(person)
      .put(
        `/orders/${_id}/status`,
        { status: 'confirmed', acceptGuestQrAddOns: withAddOn },
        { 'idempotency-key': `qr-auto-accept:${_id}` },
      );
  const answers = await Promise.all([accept(6), accept(5)]);
  expect(answers.map(({ body }) => body.data.status)).toEqual(['confirmed', 'confirmed']);
  expect(await device.eventNames()).toEqual(['orderUpdated', ...guestTicket, toKitchen]);

  await setStatus(_id, 'served');
  const added = await guest('add-on', { orderId: _id, items: [{ name: 'Gulab Jamun', quantity: 2 }] });
  expect(added.told).toEqual(['orderUpdated', 'guestTableQrAwaitingAcceptance']);
  expect(added.data).toMatchObject({ totalAmount: 240, guestQrAddOnPending: true });
  // Clients see nothing to accept on a served order.
  expect(added.data.status).toBe('ready');

  const reply = (await accept(6, true)).body.data;
  expect(reply).toMatchObject({ status: 'confirmed', totalAmount: 360, guestQrAddOnPending: false });
  expect(reply.guestQrAddOnKotLines).toMatchObject([{ snapshotName: 'Gulab Jamun', quantity: 2 }]);
  const events = await device.events();
  expect(events.map(([event]) => event)).toEqual(['orderUpdated', ...addOnTicket, toKitchen]);
  expect(events[1]?.[1]).toMatchObject({ dispatchKey: `qr-kot:${_id}:ADD:2`, extensionNo: 1 });
  expect(events[1]?.[1]).not.toHaveProperty('actorUserId');
  expect(events[3]?.[1]).toMatchObject({ actorUserId: seedId('users', 6), kotType: 'ADD' });
  await accept(6, true);
  expect(await device.eventNames()).toEqual([]);
});

test('an answer in “Online Orders” that is repeated accepts nothing that the guest has added since', async () => {
  const items = [{ name: 'Gulab Jamun', quantity: 1 }];
  const { _id } = (await guest('order', { via: 'table', tableNumber: '1', customerName: 'Ravi', items }))
    .data;
  const accept = () => bench.as(6).post(`/online-orders/${_id}/accept`, {}, { 'idempotency-key': 'tap' });
  await accept();
  await guest('add-on', { orderId: _id, items });
  expect((await accept()).status).toBe(200);
  expect((await bench.as(6).get(`/orders/${_id}`)).body.data.guestQrAddOnPending).toBe(true);
});

test('lines that staff refuse leave the running order alone', async () => {
  const refused = await setStatus(order(1048), 'cancelled', { qrRejectionReason: 'KITCHEN_BUSY' });
  expect(refused.told).toEqual(['orderUpdated']);
  expect(refused.data).toMatchObject({ status: 'confirmed', totalAmount: 570, qrRejectionReason: null });
  expect(refused.data.qrOrderSegments[1]).toMatchObject({
    pendingAccept: false,
    rejectionReason: 'KITCHEN_BUSY',
  });
  // The next ones wait again.
  const added = await guest('add-on', { orderId: order(1048), items: [{ name: 'Rasmalai', quantity: 1 }] });
  expect(added.data).toMatchObject({ guestQrAddOnPending: true, version: 3 });

  const paid = await done(waiter.put(`/orders/${order(1048)}/mark-paid`, { paymentMethod: 'card' }));
  expect(paid.data).toMatchObject({ totalAmount: 570, status: 'completed', guestQrAddOnPending: false });
  expect(paid.data.items).toHaveLength(2);
});

test('a scan at an occupied table adds to its order, also to one made by staff', async () => {
  const scan = {
    via: 'table',
    tableNumber: '2',
    customerName: 'Om',
    items: [{ name: 'Jeera Rice', quantity: 1 }],
  };
  const added = await guest('order', scan);
  expect(added.data).toMatchObject({ _id: order(1044), customerTableQrOrder: true, totalAmount: 410 });
  const accepted = await setStatus(order(1044), 'confirmed', { acceptGuestQrAddOns: true });
  expect(accepted.data).toMatchObject({ customerTableQrOrder: false, totalAmount: 540 });
  expect(accepted.told).toEqual(['orderUpdated', ...addOnTicket, toKitchen]);
});

test('a guest asks for changes, and staff carry them out', async () => {
  const { requestId } = (await read(order(1050))).pendingCustomerRequest;
  const answer = (id: string, verb: string, status?: number) =>
    done(waiter.post(`/orders/${order(1050)}/requests/${id}/${verb}`), status);
  const accepted = await answer(requestId, 'accept');
  expect(accepted.data).toMatchObject({ totalAmount: 90, version: 2, pendingCustomerRequest: null });
  expect(accepted.told).toEqual([
    'orderUpdated',
    ...addOnTicket,
    ...guestTicket,
    toKitchen,
    'order:modified',
  ]);
  const tickets = (await waiter.get(`/print-jobs/pending?orderId=${order(1050)}`)).body.data;
  const content = tickets.map(
    (job: { kotType: string; payload: { items: { snapshotName: string; quantity: number }[] } }) => [
      job.kotType,
      ...job.payload.items.map((line) => `${line.quantity} ${line.snapshotName}`),
    ],
  );
  expect(content).toEqual([
    ['CANCEL', '1 Paneer Tikka'],
    ['ADD', '1 Masala Chai'],
  ]);
  await answer(requestId, 'accept', 409);

  const asked = await guest('request', { orderId: order(1050), type: 'cancel' });
  expect(asked.told).toEqual(['orderUpdated', 'customerOrderRequest']);
  const rejected = await answer(asked.data.pendingCustomerRequest.requestId, 'reject');
  expect(rejected).toMatchObject({ data: { status: 'confirmed' }, told: ['orderUpdated'] });
  const askedAgain = await guest('request', { orderId: order(1050), type: 'cancel' });
  const cancelled = await answer(askedAgain.data.pendingCustomerRequest.requestId, 'accept');
  expect(cancelled).toMatchObject({
    data: { status: 'cancelled' },
    told: ['orderUpdated', 'orderCancelled', ...guestTicket],
  });
});

test('what is paid keeps its amount', async () => {
  // A guest's wish still waits when the bill is paid.
  const { requestId } = (await read(order(1050))).pendingCustomerRequest;
  const paid = await done(waiter.put(`/orders/${order(1050)}/mark-paid`, { paymentMethod: 'cash' }));
  expect(paid.data).toMatchObject({ totalAmount: 300, pendingCustomerRequest: null });
  await done(waiter.post(`/orders/${order(1050)}/requests/${requestId}/accept`), 409);

  // The tax changes between the guest's payment and the acceptance.
  const items = [{ name: 'Masala Dosa', quantity: 1 }];
  const placed = await guest('order', { via: 'store', customerName: 'Jo', paid: true, items });
  await bench.as(1).put('/restaurant', { settings: { defaultGstPercent: 18 } });
  const accepted = await setStatus(placed.data._id, 'confirmed');
  expect(accepted.data).toMatchObject({ status: 'confirmed', totalAmount: 126, taxAmount: 6 });
});

test('an order from the store runs through its stages', async () => {
  const items = [{ name: 'Masala Dosa', quantity: 1 }];
  const placed = await guest('order', { via: 'store', customerName: 'Nisha', items });
  expect(placed.told).toEqual(['orderCreated', 'globalQrOrderCreated']);
  expect(placed.data).toMatchObject({ tokenNumber: 'A006', totalAmount: 126, status: 'pending' });
  const act = (action: string, id = placed.data._id) => done(waiter.post(`/online-orders/${id}/${action}`));
  const stageOf = ({ data }: { data: { status: string; fulfillmentStage: string } }) => [
    data.status,
    data.fulfillmentStage,
  ];

  // Cooking accepts what still waits.
  const cooking = await act('start-cooking');
  expect(stageOf(cooking)).toEqual(['preparing', 'cooking']);
  expect(cooking.told).toEqual(['orderUpdated', ...guestTicket, toKitchen]);
  const packed = await act('packed');
  expect(stageOf(packed)).toEqual(['completed', 'packed']);
  expect(packed.told).toEqual(['orderUpdated']);

  const paidOne = await guest('order', { via: 'counter', customerName: 'Jo', paid: true, items });
  expect(paidOne.told).toEqual(['orderCreated', 'COUNTER_ORDER_CREATED']);
  const refused = await act('reject', paidOne.data._id);
  expect(stageOf(refused)).toEqual(['cancelled', 'cancelled']);
  expect(refused.told).toEqual(['orderUpdated', 'orderCancelled']);
  expect(refused.data.qrRejectionReason).toBe('STAFF_REJECTED');
  expect(bench.world.orders.everything().at(-1)?.payment?.refundDue).toBe(true);
});

test('the server accepts store orders by itself when it is told to', async () => {
  await bench.as(1).patch('/online-ordering/settings', { autoConfirmOrders: true });
  const items = [{ name: 'Masala Dosa', quantity: 1 }];
  const placed = await guest('order', { via: 'store', customerName: 'Nisha', items });
  expect(placed.data).toMatchObject({ status: 'confirmed', sendToKitchen: true });
  expect(placed.told).toEqual([
    'orderCreated',
    'globalQrOrderCreated',
    'orderAutoConfirmed',
    ...guestTicket,
    toKitchen,
  ]);
});

test('a pre-order is paid, waits for its day and is handed over', async () => {
  const scheduledAt = new Date(bench.world.now() + 26 * 3600_000).toISOString();
  const created = await done(
    waiter.post('/orders', {
      orderType: 'pre-order',
      items: [sent(16, 4)],
      scheduledAt,
      manualPreOrder: true,
    }),
  );
  expect(created.data).toMatchObject({ preOrderStatus: 'PAYMENT_PENDING', totalAmount: 882, scheduledAt });
  expect(created.data).not.toHaveProperty('orderSource');
  const { _id } = created.data;
  const paid = await done(waiter.put(`/orders/${_id}/mark-paid`, { paymentMethod: 'upi' }));
  expect(paid).toMatchObject({
    data: { status: 'confirmed', preOrderStatus: 'SCHEDULED' },
    told: ['orderUpdated'],
  });
  const handedOver = await done(
    waiter.put(`/orders/${_id}/preorder-status`, { preOrderStatus: 'COMPLETED' }),
  );
  expect(handedOver).toMatchObject({
    data: { status: 'completed', preOrderStatus: 'COMPLETED' },
    told: ['orderUpdated'],
  });
});
