import { normalizeReportHourly, readDashboard } from './readDashboard';

test.each([
  ['older totals', { totalRevenue: 1000, orderCount: 3 }, [1000, 3, 333]],
  ['older totals without orders', { totalRevenue: 0, orderCount: 0 }, [0, 0, 0]],
  [
    'numbers as texts and decimals',
    { data: { summary: { totalRevenue: { $numberDecimal: '470.35' }, orderCount: '4' } } },
    [470.35, 4, 0],
  ],
])('a reply with %s is a report', (_, body, [totalRevenue, orderCount, averageOrderValue]) => {
  const { summary, topItems, hourly } = readDashboard(body);
  expect(summary).toEqual({ totalRevenue, orderCount, averageOrderValue });
  expect(topItems).toEqual([]);
  expect(hourly).toHaveLength(24);
});

test.each([[null], ['<html>'], [{ success: true }], [{ data: [] }]])('%j is no day without sales', (body) => {
  expect(() => readDashboard(body)).toThrow();
});

test('what belongs to no hour of the day is left out, and what belongs to one adds up', () => {
  const hours = normalizeReportHourly([
    { _id: 9, total: 100, count: 2 },
    { hour: 9, total: '50', count: 1 },
    { hour: 24, total: 7 },
    { hour: 3.5, total: 7 },
    { total: 7 },
    null,
  ]);
  expect(hours.filter(({ total }) => total > 0)).toEqual([{ hour: 9, total: 150, count: 3 }]);
});
