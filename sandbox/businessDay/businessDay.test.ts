/*
 * Follows a trading day through opening, midnight, closing and the next day, and checks on which
 * day money is counted. Before each test the world is reset to the same moment; the tests then
 * move the clock and patch today's record through the sandbox controls, and read the results
 * through the ordinary routes. The figures depend on the seeded days and orders.
 */
import { mainRestaurantId, seedId } from '../core/seeding';
import { dayMs, localDate, minuteMs } from '../core/time';
import { type Bench, openBench } from '../testing/bench';

// Shortly before midnight in the restaurants' zone.
const now = Date.parse('2026-03-05T18:20:00Z');
/**
 * The seed lays 20 closed days before today, so the open one is number 21.
 */
const today = seedId('businessDays', 21);

let bench: Bench;
beforeEach(async () => {
  bench = await openBench();
  await bench.nobody.post('/__sandbox/reset', { now });
});

/**
 * Person 6 works where business days are switched on, person 10 where they are off.
 */
const current = async (person = 6) => (await bench.as(person).get('/business-day/current')).body;
/**
 * `more` is spread last, so a test can add `createdAt` or override a default.
 */
const sell = (more: object = {}) =>
  bench.as(6).post('/orders', {
    orderType: 'counter',
    items: [{ menuItem: seedId('dishes', 26), quantity: 1 }],
    paymentMethod: 'cash',
    paymentStatus: 'paid',
    totalAmount: 42,
    ...more,
  });

test('an open day stays open past midnight and keeps its date', async () => {
  const before = await current();
  expect(before).toMatchObject({
    status: 'open',
    data: { businessDate: '2026-03-05' },
    businessDayEnabled: true,
  });
  // The clock goes from 23:50 to 00:20 local time.
  await bench.nobody.post('/__sandbox/clock', { advanceMs: 30 * minuteMs });
  expect(localDate(bench.world.now())).toBe('2026-03-06');
  await sell();
  const after = await current();
  // The whole record must be equal, so the day was neither replaced nor given a new date.
  expect(after.data).toEqual(before.data);
  expect(after.dayTotals).toEqual({
    totalSales: before.dayTotals.totalSales + 42,
    totalOrders: before.dayTotals.totalOrders + 1,
  });
});

// The limit is two hours, so 119 and 121 minutes lie on either side of it.
test.each([
  [119, true],
  [121, false],
])('a day closed %i minutes ago can be reopened: %s', async (minutesSinceClose, reopenEligible) => {
  const closedAt = new Date(now - minutesSinceClose * minuteMs).toISOString();
  await bench.nobody.patch(`/__sandbox/data/businessDays/${today}`, { status: 'closed', closedAt });
  expect(await current()).toMatchObject({
    status: 'closed',
    data: null,
    needsDayDecision: true,
    lastClosedBusinessDay: { _id: today, businessDate: '2026-03-05', closedAt },
    reopenEligible,
    minutesSinceClose,
  });
});

test('the first order of the next day opens it, looking does not, and a closed day stays closed', async () => {
  const ask = async (query = '') => (await bench.as(6).get(`/business-day/current${query}`)).body;
  await bench.nobody.patch(`/__sandbox/data/businessDays/${today}`, { status: 'closed' });
  // The date is still 5 March, which already has its day, so asking to ensure one opens nothing.
  expect((await ask('?ensure=true')).status).toBe('closed');
  // Twelve hours after 23:50 is 11:50 on 6 March, a date without a day so far.
  await bench.nobody.post('/__sandbox/clock', { advanceMs: dayMs / 2 });
  expect((await ask()).status).toBe('closed');
  const opened = await ask('?ensure=true');
  expect(opened).toMatchObject({ status: 'open', data: { businessDate: '2026-03-06' } });
  // Asking again finds the open day and must not add a second one.
  expect((await ask('?ensure=true')).data).toEqual(opened.data);
});

test('a day on which only the counter sold is a day like any other', async () => {
  const newest = async () => (await bench.as(6).get('/business-day?limit=1')).body.data[0];
  // Closed at half past midnight: until then all money is yesterday's.
  const closedAt = new Date(now + 40 * minuteMs).toISOString();
  await bench.nobody.patch(`/__sandbox/data/businessDays/${today}`, { status: 'closed', closedAt });
  await bench.nobody.post('/__sandbox/clock', { advanceMs: dayMs / 2 });
  // Sold at 23:50 and 00:20, both before the closing at 00:30. The second has the date of 6 March,
  // yet it is money of the closed day and must not open a new one.
  for (const minutesLater of [0, 30]) await sell({ createdAt: now + minutesLater * minuteMs });
  const { totalSales } = await newest();
  expect(await newest()).toMatchObject({ businessDate: '2026-03-05', status: 'closed' });

  // Sold at 11:49, after the closing and on a date without a day, so this sale opens 6 March. The
  // shift must start no later than the sale, or `shiftTotals` would miss its 42.
  await sell({ createdAt: bench.world.now() - minuteMs });
  expect(await newest()).toMatchObject({ businessDate: '2026-03-06', status: 'open', totalSales: 42 });
  expect((await current()).shiftTotals).toEqual({ totalSales: 42, totalOrders: 1 });
  // The day before is now second in the list, and its takings must not have moved.
  expect((await bench.as(6).get('/business-day?limit=2')).body.data[1].totalSales).toBe(totalSales);
});

test('without business days the calendar date is the day, for everybody else too', async () => {
  expect(await current(10)).toMatchObject({
    status: 'open',
    data: { businessDate: '2026-03-05' },
    businessDayEnabled: false,
  });
  await bench.nobody.post('/__sandbox/clock', { advanceMs: dayMs });
  expect((await current(10)).data.businessDate).toBe('2026-03-06');
});

test('the list tells the takings of each day, newest first', async () => {
  const { data, pagination } = (await bench.as(6).get('/business-day?limit=5')).body;
  // 21 days at 5 a page make 5 pages, the last with a single day.
  expect(pagination).toEqual({ page: 1, pages: 5, total: 21 });
  expect(data.map(({ businessDate }: { businessDate: string }) => businessDate)).toEqual([
    '2026-03-05',
    '2026-03-04',
    '2026-03-03',
    '2026-03-02',
    '2026-03-01',
  ]);
  const yesterday = bench.world.orders
    .all(mainRestaurantId)
    .filter((order) => order.businessDate === '2026-03-04' && order.paymentStatus === 'paid');
  expect(data[1].totalOrders).toBe(yesterday.length);
  // Without this, the comparison above would also hold if both sides were 0.
  expect(data[1].totalOrders).toBeGreaterThan(10);
});

test('money counts on the day on which it came in, wherever a day is spoken of', async () => {
  const takings = async () => {
    const read = async (path: string) => (await bench.as(6).get(path)).body;
    const { dayTotals, shiftTotals } = await current();
    const [first, second] = (await read('/business-day')).data;
    const day = `businessDayId=${today}&businessDate=2026-03-05`;
    const figures = [
      dayTotals.totalSales,
      shiftTotals.totalSales,
      first.totalSales,
      (await read(`/orders/summary?${day}`)).data.totalSales,
      (await read(`/reports/dashboard?${day}`)).data.summary.totalRevenue,
    ];
    // A set keeps equal values once, so size 1 means that all five figures agree.
    expect(new Set(figures).size).toBe(1);
    return [first.totalSales, second.totalSales];
  };
  const [before, dayBefore] = await takings();
  // Ordered yesterday.
  await bench.as(5).put(`/orders/${seedId('orders', 1061)}/mark-paid`, { paymentMethod: 'cash' });
  // The order is filed under yesterday but paid now: its 2940 goes to today, and yesterday's
  // takings stay the same.
  expect(await takings()).toEqual([before + 2940, dayBefore]);
});
