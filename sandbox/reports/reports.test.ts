/*
 * Checks reports at two levels: `dashboardOf` directly with a few made-up sales, and the report
 * routes on the seeded restaurant. The second part starts each test shortly before midnight with a
 * trading day open, because the difference between trading day and calendar date is where figures
 * could go wrong. It compares sums from different parts of a report with each other and looks into
 * the bytes of the downloaded files.
 */
import type { Sale } from '../businessDay/sales';
import { mainRestaurantId, seedId } from '../core/seeding';
import { dayMs, localMoment, minuteMs } from '../core/time';
import { type Bench, openBench } from '../testing/bench';
import { dashboardOf } from './dashboard';

test('a dashboard groups sales by time, method and dish', () => {
  // The price is the amount divided by the quantity, so that a dish's revenue equals what was
  // paid: 120 for 3 gives 40 each.
  const sale = (time: string, method: string, amount: number, dish: string, quantity = 1): Sale => ({
    atMs: localMoment('2026-03-05', time),
    businessDayId: null,
    businessDate: '2026-03-05',
    method,
    amount,
    lines: [{ name: dish, nameHi: '', quantity, price: amount / quantity }],
  });
  // Out of order on purpose, as the hours must come out sorted. 13:59 and 14:00 lie on either side
  // of a block's edge, and 23:59 needs a block that ends at hour 24.
  const sales = [
    sale('23:59', 'card', 50.05, 'Kulfi'),
    sale('12:10', 'cash', 100.1, 'Thali'),
    sale('13:59', 'upi', 200.2, 'Thali'),
    sale('14:00', 'cash', 120, 'Dosa', 3),
  ];
  // `toMatchObject` ignores fields that aren't named here, but lists must have the same length. No
  // sale has a shift, so all the money is in the one group with the empty id.
  expect(dashboardOf(sales, { hasShifts: true })).toMatchObject({
    summary: { totalRevenue: 470.35, orderCount: 4, averageOrderValue: 117.59 },
    hourly: [
      { hour: 12, total: 100.1, count: 1 },
      { hour: 13, total: 200.2, count: 1 },
      { hour: 14, total: 120, count: 1 },
      { hour: 23, total: 50.05, count: 1 },
    ],
    blocks2h: [
      { startHour: 12, endHour: 14, label: '12 PM – 2 PM', total: 300.3 },
      { startHour: 14, label: '2 PM – 4 PM' },
      { startHour: 22, label: '10 PM – 12 AM' },
    ],
    peakBlock: { label: '12 PM – 2 PM', total: 300.3 },
    shifts: [{ shiftId: '', total: 470.35 }],
    payments: [
      { method: 'cash', total: 220.1, count: 2 },
      { method: 'upi', total: 200.2, count: 1 },
      { method: 'card', total: 50.05, count: 1 },
    ],
    topItems: [
      { name: 'Thali', revenue: 300.3, quantity: 2, rank: 1 },
      { name: 'Dosa', revenue: 120, quantity: 3, rank: 2 },
      { name: 'Kulfi', rank: 3 },
    ],
  });
  // No sales give zeros, null and empty lists, not an error.
  expect(dashboardOf([], { hasShifts: true })).toMatchObject({
    summary: { totalRevenue: 0, orderCount: 0, averageOrderValue: 0 },
    peakBlock: null,
    shifts: [],
    topItems: [],
    insights: [],
  });
});

describe('reports of the restaurant', () => {
  let bench: Bench;
  // A new bench for each test, since the tests move the clock and change orders.
  beforeEach(async () => {
    bench = await openBench();
    // The trading day of the 5th is open, also after midnight.
    await bench.nobody.post('/__sandbox/reset', { now: localMoment('2026-03-05', '23:50') });
  });
  const read = async (query: string) => (await bench.as(6).get(`/reports/${query}`)).body.data;
  // Rows have either `total` or `totalRevenue`. The sum is rounded to two places, because adding
  // decimals can leave tiny differences that `toEqual` would notice.
  const sum = (rows: { total?: number; totalRevenue?: number }[]) =>
    Number(rows.reduce((all, row) => all + (row.total ?? row.totalRevenue ?? 0), 0).toFixed(2));

  test('money counts on the trading day on which it came in', async () => {
    const revenue = async (query: string) => (await read(query)).summary.totalRevenue;
    const days = (from: string, to = from) => `dashboard-range?from=${from}&to=${to}`;
    const before = await revenue('dashboard?scope=current');
    const dayBefore = await revenue(days('2026-03-04'));
    // From 23:50 to 00:20: the calendar says the 6th, while the trading day of the 5th goes on.
    await bench.nobody.post('/__sandbox/clock', { advanceMs: 30 * minuteMs });
    // Ordered the day before yesterday, paid now.
    await bench.as(5).put(`/orders/${seedId('orders', 1061)}/mark-paid`, { paymentMethod: 'cash' });
    // The whole payment lands on the open trading day.
    expect(await revenue('dashboard?scope=current')).toBe(before + 2940);
    // This scope goes by the date of the 6th, on which no money has been counted.
    expect(await revenue('dashboard?scope=today')).toBe(0);
    // The day on which the order was placed doesn't change.
    expect(await revenue(days('2026-03-04'))).toBe(dayBefore);
    // Cancelling this order must leave the sum as it is. The day is now asked for by its id, which
    // has to give the same figure as the current scope.
    await bench.as(5).put(`/orders/${seedId('orders', 1047)}/status`, { status: 'cancelled' });
    expect(await revenue(`dashboard?businessDayId=${seedId('businessDays', 21)}`)).toBe(before + 2940);
  });

  test('every part of a report adds up to its total', async () => {
    const day = await read('dashboard?businessDate=2026-03-05');
    const range = await read('dashboard-range?from=2026-01-10&to=2026-03-06');
    const { totalRevenue } = range.summary;
    // Without this, sums that are all zero would pass the checks below.
    expect(day.summary.totalRevenue).toBeGreaterThan(0);
    expect([day.hourly, day.payments, day.shifts].map(sum)).toEqual(Array(3).fill(day.summary.totalRevenue));
    // A range is split by trading day where a single day is split by shift.
    expect([range.hourly, range.payments, range.perBusinessDay].map(sum)).toEqual(
      Array(3).fill(totalRevenue),
    );
    // 22 days of January, 28 of February and 6 of March. The last is in the future and still has
    // its row.
    expect(range.perBusinessDay).toHaveLength(56);
    expect(range.perBusinessDay.at(-1)).toMatchObject({ businessDate: '2026-03-06', orderCount: 0 });
    // Counted from the stored orders, as a check that doesn't rely on the report. The 80 days
    // reach back past January 10th, so the counts agree as long as the seed has no paid order in
    // between.
    const paid = bench.world.orders
      .all(mainRestaurantId)
      .filter(
        (order) =>
          order.paymentStatus === 'paid' && bench.world.now() - Date.parse(order.createdAt) < 80 * dayMs,
      );
    expect(range.summary.orderCount).toBe(paid.length);
  });

  test('a report leaves as a real file with the name of its days', async () => {
    const { accessToken } = bench.world.sessions.start(bench.world.users.everything()[0]!, 900);
    // Injected directly, because the test needs the headers and the raw bytes.
    const download = (query: string) =>
      bench.app.inject({
        url: `/api/reports/download?${query}`,
        headers: { authorization: `Bearer ${accessToken}` },
      });
    const pdf = await download('type=today&format=pdf');
    expect(pdf.headers['content-disposition']).toBe('attachment; filename="Sales Report 2026-03-05.pdf"');
    // In latin1 each byte becomes one character, so a byte offset in the file is also an index
    // into this text.
    const text = pdf.rawPayload.toString('latin1');
    expect(text).toContain('(Chandanvela Rasoi) Tj');
    // Readers find the table of all objects by this number.
    expect(text.slice(Number(/startxref\n(\d+)/.exec(text)![1]))).toMatch(/^xref\n/);

    const excel = await download('type=custom&format=excel&startDate=2026-03-01&endDate=2026-03-05');
    expect(excel.headers['content-disposition']).toContain('"Sales Report 2026-03-01 to 2026-03-05.xlsx"');
    const { perBusinessDay } = await read('dashboard-range?from=2026-03-01&to=2026-03-05');
    for (const { totalRevenue } of perBusinessDay) {
      // The figure can be found in the raw bytes only if the sheet is stored in the file without
      // compression.
      expect(excel.rawPayload.toString('latin1')).toContain(`<v>${totalRevenue}</v>`);
    }
  });

  // In turn: an end before the start, a date that doesn't exist, an unknown trading day, and a
  // custom range without its dates.
  test.each([
    ['dashboard-range?from=2026-03-05&to=2026-03-04', 400],
    ['dashboard-range?from=2026-02-30&to=2026-03-04', 400],
    ['dashboard?businessDayId=unknown', 404],
    ['download?type=custom&format=pdf', 400],
  ])('%s is refused', async (query, status) => {
    expect((await bench.as(6).get(`/reports/${query}`)).status).toBe(status);
  });
});
