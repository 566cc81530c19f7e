/*
 * Checks customers in two ways: the figures and segments on hand-made records with a fixed time,
 * and the `/crm` routes by requests to a bench. Both rest on the same rule, that totals are worked
 * out from the paid orders of a phone number and not kept with the customer. That is why a
 * customer who was deleted and comes back has his earlier orders again.
 */
import { mainRestaurantId, seedId } from '../core/seeding';
import { dayMs } from '../core/time';
import type { Order } from '../orders/types';
import { type Bench, openBench } from '../testing/bench';
import { blankCustomer } from './arise';
import { customerStats, segments, withOrders } from './figures';
import type { Customer } from './types';

/**
 * Fixed and handed to the functions under test, so the limits in days don't depend on when the
 * tests run.
 */
const now = Date.parse('2026-03-05T09:00:00Z');
const daysAgo = (days: number) => new Date(now - days * dayMs).toISOString();
/**
 * The casts allow records with just the members that the figures need.
 */
const customer = (phone: string, more: Partial<Customer> = {}) =>
  ({ ...blankCustomer, phone, createdAt: daysAgo(0), ...more }) as Customer;
const order = (customerPhone: string, days: number, totalAmount: number, more: Partial<Order> = {}) =>
  ({ customerPhone, createdAt: daysAgo(days), totalAmount, paymentStatus: 'paid', ...more }) as Order;

test('figures and segments follow from the paid orders of a number', () => {
  // The first number is written in two ways and must still be one customer. The cancelled order,
  // the unpaid one and the one without a number must count for nobody.
  const known = withOrders(
    [
      customer('9000000001', { tags: ['ViP'] }),
      customer('9000000002', { customerType: 'vip' }),
      customer('9000000003'),
      customer('9000000004', { createdAt: daysAgo(40) }),
    ],
    [
      order('+91 90000 00001', 0, 100.1),
      order('9000000001', 50, 200.2),
      order('9000000001', 1, 900, { status: 'cancelled' }),
      order('9000000001', 1, 900, { paymentStatus: 'pending' }),
      order('9000000002', 91, 10_000),
      order('', 0, 5),
    ],
  );
  // Names the customers by the last digit of their numbers, which keeps the table below short.
  const phonesIn = (segment: keyof typeof segments) =>
    known.filter((one) => segments[segment](one, now)).map((one) => one.customer.phone.at(-1));
  // 100.1 + 200.2, without the two orders of 900. First seen is the older order, 50 days ago,
  // though the record itself was created today.
  expect(known[0]).toMatchObject({ totalSpent: 300.3, lastVisitAt: daysAgo(0), firstSeenAt: daysAgo(50) });
  // Customer 1 is a VIP by tag, in whatever letters, and customer 2 by type. Customer 3 is new by
  // the date of his record, 4 is too old for that at 40 days. Neither of them has ordered, and
  // neither counts as inactive; customer 2 does, with his last order 91 days ago.
  expect(Object.fromEntries((Object.keys(segments) as []).map((name) => [name, phonesIn(name)]))).toEqual({
    today: ['1'],
    recent: ['1'],
    new30: ['3'],
    repeat: ['1'],
    vip: ['1', '2'],
    inactive90: ['2'],
    highSpend: ['2'],
  });
  // The revenue is that of customer 1 alone: the 10,000 of customer 2 came from a single order.
  expect(customerStats(known, now)).toEqual({
    totalCustomers: 4,
    newCustomers: 1,
    repeatCustomers: 1,
    revenueFromRepeatCustomers: 300.3,
    inactive90: 1,
    vipCount: 2,
  });
});

describe('the customers of a restaurant', () => {
  let bench: Bench;
  beforeEach(async () => {
    bench = await openBench();
  });
  const found = async (phone: string) => (await bench.as(5).get(`/crm/customer-by-phone/${phone}`)).body.data;

  test('whoever pays becomes one, and again after he was deleted', async () => {
    const sell = (paymentStatus: string) =>
      bench.as(5).post('/orders', {
        orderType: 'counter',
        items: [{ menuItem: seedId('dishes', 26), quantity: 1 }],
        customerName: 'Ritu',
        customerPhone: '91 9000000777',
        paymentStatus,
        totalAmount: 42,
      });
    const list = async () => (await bench.as(4).get('/crm/customers?search=ritu')).body.data;
    expect(await found('9000000777')).toEqual({ found: false, name: '' });
    const { data: unpaid } = (await sell('pending')).body;
    expect(await list()).toEqual([]);
    // Paying later counts like paying at once: the customer arises now, with the order that was
    // already there.
    await bench.as(5).put(`/orders/${unpaid._id}/mark-paid`, { paymentMethod: 'cash' });
    const [row] = await list();
    expect(row).toMatchObject({
      phone: '9000000777',
      totalOrders: 1,
      totalSpent: 42,
      primarySource: 'counter',
    });

    await bench.as(4).delete(`/crm/customer/${row._id}`);
    // The order was paid before the deletion, so moving it on must not bring the customer back.
    await bench.as(5).put(`/orders/${unpaid._id}/status`, { status: 'completed' });
    expect(await list()).toEqual([]);
    // A new paid order does. Both orders carry his number, hence 2 orders and 2 × 42 = 84.
    await sell('paid');
    expect(await list()).toMatchObject([{ totalOrders: 2, totalSpent: 84 }]);
  });

  test('a number belongs to one customer', async () => {
    const manager = bench.as(4);
    // The leading zero is dropped before comparing. The refusal carries the id of the customer who
    // has the number.
    const { status, body } = await manager.post('/crm/customer', { name: 'Asha', phone: '09000000301' });
    expect([status, body.message, body.data]).toEqual([
      409,
      'This number belongs to Asha Kelkar.',
      { id: seedId('customers', 1) },
    ]);
    const path = `/crm/customer/${seedId('customers', 2)}`;
    expect((await manager.put(path, { phone: '9000000301' })).status).toBe(409);
    // This is the customer's own number, so sending it again is no conflict.
    expect((await manager.put(path, { phone: '9000000302', email: 'r@example.test' })).status).toBe(200);
    // An empty text clears the e-mail address, while the name, which wasn't sent, stays.
    const { data } = (await manager.put(path, { email: '', birthday: '1990-02-01' })).body;
    expect(data).toMatchObject({ name: 'Rohit Bhide', email: '', birthday: '1990-02-01' });
    // Has the right form but is no day of the calendar.
    expect((await manager.put(path, { birthday: '1990-02-31' })).status).toBe(400);
  });

  test('a customer may have no name, and his type is read as people type it', async () => {
    const manager = bench.as(4);
    const { data } = (await manager.post('/crm/customer', { phone: '9000000778', customerType: 'Walk in' }))
      .body;
    const path = `/crm/customer/${data.id}`;
    expect((await manager.get(path)).body.data).toMatchObject({ name: '', customerType: 'walk_in' });
    const changed = await manager.put(path, { name: 'Jo', customerType: 'VIP' });
    expect(changed.body.data).toMatchObject({ name: 'Jo', customerType: 'vip' });
    // An empty name is a value like others here, not a sign to keep "Jo".
    expect((await manager.put(path, { name: '' })).body.data.name).toBe('');
    expect((await manager.put(path, { customerType: 'Friend' })).status).toBe(400);
  });

  test("notes come newest first, and tags don't mind their letters", async () => {
    const manager = bench.as(4);
    const path = `/crm/customer/${seedId('customers', 1)}`;
    await manager.post(`${path}/notes`, { text: 'Likes it hot' });
    // "VIP" meets the tag "vip" and adds nothing. Of the two new spellings the first one stays.
    await manager.post(`${path}/tags`, { tags: ['VIP', 'Less spicy', 'less SPICY'] });
    await manager.delete(`${path}/tags/${encodeURIComponent('FAMILY')}`);
    const { data } = (await manager.get(path)).body;
    expect(data.tags).toEqual(['vip', 'Less spicy']);
    expect(data.notes.map(({ text }: { text: string }) => text)).toEqual([
      'Likes it hot',
      'Prefers the garden',
    ]);
    // ISO times compare as texts in the order of time, so this says that the newest entry comes
    // first.
    expect(data.timeline[0].createdAt >= data.timeline.at(-1).createdAt).toBe(true);
    // Counted from the stored orders, so the test holds even if the sample gets more of them.
    const own = bench.world.orders
      .all(mainRestaurantId)
      .filter((one) => one.customerPhone === data.phone && one.paymentStatus === 'paid');
    expect([data.totalOrders, data.orders.length]).toEqual([own.length, own.length]);
  });
});
