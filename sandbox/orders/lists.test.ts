/*
 * Requests go through one bench, opened once and reset to a fixed clock, and the answers are
 * compared with known order numbers of the seeded sample. The tests share that bench, so a change
 * made by one stays for those after it. Most of them read only, but the orders tab test switches
 * an option off and leaves it off. Exact lists depend on both the sample and the clock, so a
 * change to either moves the expected numbers.
 */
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

// Each list is compared in order, newest first, and order numbers don't follow time. Page 2 with a
// limit of 2 holds the third and fourth order of the first case, 1049 and 696.
test.each([
  ['/orders?hoursAgo=0.32', [1055, 1047, 1049, 696, 694, 1046, 697, 1059, 698, 1060, 1061]],
  ['/orders/list?hoursAgo=3&status=served,cancelled', [1058, 1045]],
  ['/orders/list?source=preorder', [696, 1059, 698, 1060, 1061, 1062]],
  ['/orders/list?source=qr&status=pending', [1055, 1047, 696]],
  ['/orders?limit=2&page=2', [1049, 696]],
  [`/orders/table/${seedId('tables', 4)}?scope=open`, [1045]],
  [`/orders/table/${seedId('tables', 9)}?businessDate=2026-03-05`, [1048]],
  ['/online-orders?status=new&channel=takeaway', [1055]],
  ['/online-orders?search=MASALA', [1055, 1047, 1050]],
  ['/online-orders?search=00000311', [695]],
  ['/online-orders?status=packed', [695, 1057]],
])('%s', async (path, expected) => {
  expect(numbers(await rows(5, path))).toEqual(expected);
});

test('the orders tab puts each order under one category, also what is paid or cancelled', async () => {
  const { body } = await bench.as(5).get('/orders/list/tab?hoursAgo=1.6&limit=200');
  // The earlier ones belong to the usual trade of the day.
  const recent = (category: string) => numbers(body.categories[category].data).filter((one) => one > 692);
  // Guest orders count as qr even when they have a table, and pre-orders without one, such as
  // 1059, fall under counter.
  expect(recent('qr')).toEqual([1055, 1047, 1049, 696, 697, 1050, 1048, 1056, 695, 1057, 1058]);
  expect(recent('dine-in')).toEqual([1046, 693, 1044, 1045]);
  expect(recent('counter')).toEqual([694, 1054, 1053, 1059, 698, 1060, 1061]);
  // The flat list is cut at 200, so this equality needs a window with no more orders than that.
  expect(body.counts.total).toBe((await rows(5, '/orders?hoursAgo=1.6&limit=200')).length);
  await bench.nobody.patch('/__sandbox/options', { ordersTabRoutes: false });
  expect((await bench.as(5).get('/orders/tab')).status).toBe(404);
});

test('a cook sees the lines of his station, and nothing that waits to be accepted', async () => {
  const bar = await rows(8, '/orders/list?hoursAgo=1.1');
  expect(numbers(bar)).toEqual([1049, 1046, 697, 1050, 693, 1044, 1053]);
  // The match also fixes the number of items, so order 1049 shows the bar this one line and no
  // other.
  expect(bar[0].items).toMatchObject([{ snapshotName: 'Sweet Lassi', quantity: 2 }]);
  // A guest wants to add sweets: the rest of the order goes on.
  const kitchen = await rows(7, '/orders/list?hoursAgo=1.1');
  expect(numbers(kitchen)).toContain(1048);
  expect(numbers(kitchen)).not.toContain(1047);
});

test('the figures of guests’ orders', async () => {
  // The four states add up to the total, 6 + 2 + 2 + 1 = 11, and 5778 / 11 = 525.27 is shown as
  // 525.
  expect(await rows(5, '/online-orders/summary')).toEqual({
    hoursAgo: 24,
    counts: { total: 11, new: 6, cooking: 2, packed: 2, cancelled: 1 },
    today: { orders: 11, revenue: 5778, averageTicket: 525 },
  });
});

test.each([
  ['+91 90000 00302', { found: true, name: 'Rohit Bhide', phone: '9000000302' }],
  ['9999999999', { found: false, orderCount: 0 }],
  ['302', { found: false }],
])('whose number is %s', async (phone, expected) => {
  // Without the encoding, the plus of +91 would arrive as a space.
  expect(await rows(5, `/orders/customer-lookup?phone=${encodeURIComponent(phone)}`)).toMatchObject(expected);
});

test('tables show what their orders say', async () => {
  const tables = await rows(6, '/tables');
  expect(tables.map((row: { tableNumber: string }) => row.tableNumber).join()).toBe(
    '9,10,T6,T7,t8,1,2,3,4,5,12A,Bar,Old 13',
  );
  // A missing order stays null instead of becoming the number 0.
  const idOf = (order: { orderNumber: string } | null) => order && Number(order.orderNumber);
  const shown = tables.map(
    (row: Record<'currentOrder' | 'pendingCustomerQrOrder' | 'activeOrderCount', never>) => [
      idOf(row.currentOrder),
      idOf(row.pendingCustomerQrOrder),
      row.activeOrderCount,
    ],
  );
  // These are tables 9, 10, T6 and T7. Order 1047 still waits at T6, so it is pending and counted
  // as active, but not current.
  expect(shown.slice(0, 4)).toEqual([
    [1048, 1048, 1],
    [1049, null, 1],
    [null, 1047, 1],
    [null, null, 0],
  ]);
  // The search matches no order, yet both counts stay at 1, as they don't follow the search.
  const { orders, ...counts } = await rows(6, `/tables/${seedId('tables', 9)}/qr-orders?search=nobody`);
  expect([orders, counts.openDineInOrderCount, counts.qrActiveOrderCount]).toEqual([[], 1, 1]);
});
