import { seedId } from '../core/seeding';
import { type Bench, openBench } from '../testing/bench';

let bench: Bench;
beforeAll(async () => {
  bench = await openBench();
  // Early afternoon: nothing of the sample lies before midnight.
  await bench.nobody.post('/__sandbox/reset', { now: '2026-03-05T09:00:00Z' });
});

const numbers = (orders: { orderNumber: string }[]) => orders.map((order) => Number(order.orderNumber));
const rows = async (person: number, path: string) => (await bench.as(person).get(path)).body.data;

test.each([
  ['/orders?hoursAgo=1.1', [1055, 1047, 1049, 1046, 1050, 1048, 1056, 1044, 1054, 1053, 1059, 1060, 1061]],
  ['/orders/list?hoursAgo=3&status=served,cancelled', [1058, 1045]],
  ['/orders/list?source=preorder', [1059, 1060, 1061, 1062]],
  ['/orders/list?source=qr&status=pending', [1055, 1047]],
  ['/orders?limit=2&page=2', [1049, 1046]],
  [`/orders/table/${seedId('tables', 4)}?scope=open`, [1045]],
  [`/orders/table/${seedId('tables', 9)}?businessDate=2026-03-05`, [1048]],
  ['/online-orders?status=new&channel=takeaway', [1055]],
  ['/online-orders?search=MASALA', [1055, 1047, 1050]],
  ['/online-orders?status=packed', [1057]],
])('%s', async (path, expected) => {
  expect(numbers(await rows(5, path))).toEqual(expected);
});

test('the orders tab puts each running order under one category', async () => {
  const { body } = await bench.as(5).get('/orders/list/tab?hoursAgo=10&limit=200');
  expect(body.counts).toEqual({ 'dine-in': 3, counter: 7, qr: 6, total: 16 });
  expect(numbers(body.categories.qr.data)).toEqual([1055, 1047, 1049, 1050, 1048, 1056]);
  await bench.nobody.patch('/__sandbox/options', { ordersTabRoutes: false });
  expect((await bench.as(5).get('/orders/tab')).status).toBe(404);
});

test('a cook sees the lines of his station, and nothing that waits to be accepted', async () => {
  const bar = await rows(8, '/orders/list?hoursAgo=1.1');
  expect(numbers(bar)).toEqual([1049, 1046, 1050, 1044, 1053]);
  expect(bar[0].items).toMatchObject([{ snapshotName: 'Sweet Lassi', quantity: 2 }]);
  // A guest wants to add sweets: the rest of the order goes on.
  const kitchen = await rows(7, '/orders/list?hoursAgo=1.1');
  expect(numbers(kitchen)).toContain(1048);
  expect(numbers(kitchen)).not.toContain(1047);
});

test('the figures of guests’ orders', async () => {
  expect(await rows(5, '/online-orders/summary')).toEqual({
    hoursAgo: 24,
    counts: { total: 8, new: 5, cooking: 1, packed: 1, cancelled: 1 },
    // 275.5 + 570 + 560 + 300 + 157.5 + 420 + 283.5 + 399
    today: { orders: 8, revenue: 2966, averageTicket: 371 },
  });
});

test.each([
  ['+91 90000 00302', { found: true, name: 'Rohit Bhide', phone: '9000000302' }],
  ['9999999999', { found: false, orderCount: 0 }],
  ['302', { found: false }],
])('whose number is %s', async (phone, expected) => {
  expect(await rows(5, `/orders/customer-lookup?phone=${encodeURIComponent(phone)}`)).toMatchObject(expected);
});

test('tables show what their orders say', async () => {
  const tables = await rows(6, '/tables');
  expect(tables.map((row: { tableNumber: string }) => row.tableNumber).join()).toBe(
    '9,10,T6,T7,t8,1,2,3,4,5,12A,Bar,Old 13',
  );
  const idOf = (order: { orderNumber: string } | null) => order && Number(order.orderNumber);
  const shown = tables.map(
    (row: Record<'currentOrder' | 'pendingCustomerQrOrder' | 'activeOrderCount', never>) => [
      idOf(row.currentOrder),
      idOf(row.pendingCustomerQrOrder),
      row.activeOrderCount,
    ],
  );
  expect(shown.slice(0, 4)).toEqual([
    [1048, 1048, 1],
    [1049, null, 1],
    [null, 1047, 1],
    [null, null, 0],
  ]);
  const { orders, ...counts } = await rows(6, `/tables/${seedId('tables', 9)}/qr-orders?search=nobody`);
  expect([orders, counts.openDineInOrderCount, counts.qrActiveOrderCount]).toEqual([[], 1, 1]);
});
