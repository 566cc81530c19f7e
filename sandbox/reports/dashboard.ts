/*
 * Turns a list of sales into the figures of a report: totals, hours, payments, shifts, best dishes
 * and a few sentences. `grouped` sorts the sales into groups by a key, and most parts are built by
 * adding up its groups. `dashboardOf` puts the parts together and reads its highlights from the
 * first rows of lists sorted by money. Nothing is fetched or stored here; the caller chooses the
 * sales.
 */
import { round2 } from '@/utils/money';
import { type Sale, sumOf } from '../businessDay/sales';
import { localHour } from '../core/time';

export function summaryOf(sales: Sale[]) {
  const totalRevenue = sumOf(sales);
  // 470.35 from 4 sales gives an average of 117.59; without sales the average is 0, not a division
  // by zero.
  const orderCount = sales.length;
  return {
    totalRevenue,
    orderCount,
    averageOrderValue: orderCount === 0 ? 0 : round2(totalRevenue / orderCount),
  };
}

function grouped<K>(sales: Sale[], keyOf: (sale: Sale) => K): [K, Sale[]][] {
  // A map keeps the order in which keys first appear, so unsorted groups come in the order of the
  // sales.
  const groups = new Map<K, Sale[]>();
  for (const sale of sales) {
    const key = keyOf(sale);
    const group = groups.get(key);
    if (group) group.push(sale);
    else groups.set(key, [sale]);
  }
  return [...groups];
}

/** 0 → "12 AM", 13 → "1 PM". */
const hourLabel = (hour: number) => `${hour % 12 || 12} ${hour % 24 < 12 ? 'AM' : 'PM'}`;

/**
 * Rounds the local hour down to the start of its block: with `hours` 2, a sale at 13:59 falls into
 * 12 and one at 14:00 into 14. Blocks without sales have no row.
 */
const byHour = (sales: Sale[], hours: number): [number, Sale[]][] =>
  grouped(sales, ({ atMs }) => Math.floor(localHour(atMs) / hours) * hours).sort(([a], [b]) => a - b);

const blocksOf = (sales: Sale[]) =>
  byHour(sales, 2).map(([startHour, some]) => ({
    startHour,
    endHour: startHour + 2,
    label: `${hourLabel(startHour)} – ${hourLabel(startHour + 2)}`,
    total: sumOf(some),
  }));

/**
 * `toSorted` copies, so the blocks keep their order by time. Of equal totals the earlier row wins;
 * an empty list gives undefined.
 */
const greatest = <T extends { total: number }>(rows: T[]): T | undefined =>
  rows.toSorted((a, b) => b.total - a.total)[0];

export const paymentsOf = (sales: Sale[]) =>
  grouped(sales, ({ method }) => method)
    .map(([method, some]) => ({ method, total: sumOf(some), count: some.length }))
    .sort((a, b) => b.total - a.total);

/**
 * Sales without a shift share the empty id and the label 'Other', so the rows still cover every
 * sale.
 */
const shiftsOf = (sales: Sale[]) =>
  grouped(sales, ({ shift }) => shift?._id ?? '').map(([shiftId, some]) => ({
    shiftId,
    label: some[0]?.shift?.label ?? 'Other',
    total: sumOf(some),
  }));

function topItemsOf(sales: Sale[]) {
  const items = new Map<string, { nameHi: string; revenue: number; quantity: number }>();
  for (const { name, nameHi, quantity, price } of sales.flatMap(({ lines }) => lines)) {
    // Dishes are told apart by name alone; `nameHi` is taken from the first line with that name.
    const item = items.get(name) ?? { nameHi, revenue: 0, quantity: 0 };
    // Comes from the lines' prices, not from the amount of the sale, and is rounded only once at
    // the end.
    item.revenue += quantity * price;
    item.quantity += quantity;
    items.set(name, item);
  }
  // Sorted before it is cut, so rank 1 is the dish with the most revenue, whatever its quantity.
  return [...items]
    .sort(([, a], [, b]) => b.revenue - a.revenue)
    .slice(0, 10)
    .map(([name, { nameHi, revenue, quantity }], index) => ({
      name,
      nameHi,
      revenue: round2(revenue),
      quantity,
      rank: index + 1,
    }));
}

const methodNames: Record<string, string> = {
  cash: 'in cash',
  upi: 'by UPI',
  card: 'by card',
  online: 'online',
};

/** What a report shows of some sales; `hasShifts`: they are of one day. */
export function dashboardOf(sales: Sale[], { hasShifts }: { hasShifts: boolean }) {
  const blocks2h = blocksOf(sales);
  const peak = greatest(blocks2h);
  const payments = paymentsOf(sales);
  const topItems = topItemsOf(sales);
  // Both lists begin with the greatest; without sales these are undefined and their sentences are
  // left out.
  const [best] = topItems;
  const [usual] = payments;
  return {
    summary: summaryOf(sales),
    hourly: byHour(sales, 1).map(([hour, some]) => ({ hour, total: sumOf(some), count: some.length })),
    blocks2h,
    peakBlock: peak ? { label: peak.label, total: peak.total } : null,
    shifts: hasShifts ? shiftsOf(sales) : [],
    payments,
    topItems,
    insights: [
      ...(peak ? [`The busiest time was ${peak.label}.`] : []),
      ...(best ? [`${best.name} brought in the most.`] : []),
      ...(usual ? [`Most of the money came ${methodNames[usual.method] ?? 'in other ways'}.`] : []),
    ],
    timezone: 'Asia/Kolkata',
  };
}

/** A row for each date, also for one without sales. */
export const totalsByDay = (sales: Sale[], dates: string[]) =>
  dates.map((businessDate) => ({
    businessDate,
    ...summaryOf(sales.filter((sale) => sale.businessDate === businessDate)),
  }));
