/*
 * Answers requests for sales figures of one day, of a range, or as a file to download. Each route
 * first settles on a list of dates, lets salesIn pick the sales that fall in it, and passes them
 * to the dashboard's functions for adding up. The download lays the same sums out as rows of
 * cells, which the chosen format turns into bytes.
 */
import { Type } from '@sinclair/typebox';
import { type Sale, salesOf } from '../businessDay/sales';
import { invalid } from '../core/errors';
import { type Call, RawReply, type RouteDefinition, route } from '../core/route';
import { OneOf } from '../core/schemas';
import { addDays, dayMs, isCalendarDate, localDate } from '../core/time';
import { dashboardOf, paymentsOf, summaryOf, totalsByDay } from './dashboard';
import { pdfOf } from './pdf';
import { type Cell, workbook } from './workbook';

const Text = Type.Optional(Type.String());

/** Every date from the first to the last one. */
function datesBetween(from: string | undefined, to: string | undefined): string[] {
  if (!from || !to || !isCalendarDate(from) || !isCalendarDate(to)) {
    throw invalid('Please choose the first and the last day.');
  }
  // Dates written as 2026-03-01 parse as midnight UTC, so no change of clocks bends the
  // difference. One is added because both ends count: 1 March to 3 March is 2 days apart and gives
  // 3 dates.
  const days = Math.round((Date.parse(to) - Date.parse(from)) / dayMs) + 1;
  if (days < 1) throw invalid('The first day must not be after the last one.');
  // Refused before the array is built, which bounds its length. Ten calendar years have at most
  // 3653 days and pass.
  if (days > 3660) throw invalid('Please choose 10 years at most.');
  return Array.from({ length: days }, (_, index) => addDays(from, index));
}

/**
 * Reads just the first and the last date, so the list must ascend without gaps. Dates written year
 * first compare correctly as texts.
 */
const salesIn = ({ world, restaurant }: Pick<Call, 'world' | 'restaurant'>, dates: string[]): Sale[] => {
  const [first = '', last = ''] = [dates[0], dates.at(-1)];
  return salesOf(world, restaurant._id).filter(
    (sale) => sale.businessDate >= first && sale.businessDate <= last,
  );
};

/** The date of the open business day; where none is, the calendar's. */
function currentDate({ world, restaurant }: Pick<Call, 'world' | 'restaurant'>): string {
  const open = world.businessDays.all(restaurant._id).find(({ status }) => status === 'open');
  // A business day opened on 3 March and still open after midnight keeps answering 3 March. With
  // business days switched off, one left open is ignored.
  return (restaurant.settings.businessDayEnabled && open?.businessDate) || localDate(world.now());
}

/**
 * The Set drops the second date when both are equal, so a report of one day is headed by a single
 * date. The empty rows keep the two tables apart.
 */
function reportRows(name: string, dates: string[], sales: Sale[]): Cell[][] {
  const { totalRevenue, orderCount } = summaryOf(sales);
  return [
    [name],
    [`Sales report ${[...new Set([dates[0], dates.at(-1)])].join(' to ')}`],
    [],
    ['Day', 'Orders', 'Sales (Rs.)'],
    ...totalsByDay(sales, dates).map((day) => [day.businessDate, day.orderCount, day.totalRevenue]),
    ['Total', orderCount, totalRevenue],
    [],
    ['Payment method', 'Orders', 'Sales (Rs.)'],
    ...paymentsOf(sales).map(({ method, count, total }) => [method.toUpperCase(), count, total]),
  ];
}

const formats = {
  pdf: { type: 'application/pdf', extension: 'pdf', make: pdfOf },
  excel: {
    type: 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet',
    extension: 'xlsx',
    make: workbook,
  },
};

export const reportsRoutes: RouteDefinition[] = [
  route({
    method: 'GET',
    path: '/reports/dashboard',
    right: 'staff',
    query: Type.Object({
      businessDayId: Text,
      businessDate: Text,
      scope: Type.Optional(OneOf('current', 'today')),
    }),
    handle(call) {
      const { world, restaurant, query } = call;
      // The most exact wish wins: an id, then a date, then the scope. With none of them it is the
      // current date, which differs from today's while yesterday's business day is still open.
      const dateAsked = () => {
        if (query.businessDayId)
          return world.businessDays.get(restaurant._id, query.businessDayId).businessDate;
        if (query.businessDate) return query.businessDate;
        return query.scope === 'today' ? localDate(world.now()) : currentDate(call);
      };
      const businessDate = dateAsked();
      // The schema lets any text through as a date, so its form is checked here.
      if (!isCalendarDate(businessDate)) throw invalid('Please choose a day.');
      return {
        businessDate,
        ...dashboardOf(salesIn(call, [businessDate]), { hasShifts: true }),
      };
    },
  }),
  route({
    method: 'GET',
    path: '/reports/dashboard-range',
    right: 'staff',
    query: Type.Object({ from: Text, to: Text }),
    handle(call) {
      const { from, to } = call.query;
      const dates = datesBetween(from, to);
      const sales = salesIn(call, dates);
      return {
        fromBusinessDate: from,
        toBusinessDate: to,
        calendarDaysInRange: dates.length,
        perBusinessDay: totalsByDay(sales, dates),
        ...dashboardOf(sales, { hasShifts: false }),
      };
    },
  }),
  route({
    method: 'GET',
    path: '/reports/download',
    right: 'staff',
    query: Type.Object({
      type: OneOf('today', 'custom'),
      format: OneOf('pdf', 'excel'),
      startDate: Text,
      endDate: Text,
    }),
    handle(call) {
      const { type, format, startDate, endDate } = call.query;
      const dates = type === 'today' ? [currentDate(call)] : datesBetween(startDate, endDate);
      const rows = reportRows(call.restaurant.name, dates, salesIn(call, dates));
      const { type: mime, extension, make } = formats[format];
      const period = [...new Set([dates[0], dates.at(-1)])].join(' to ');
      return new RawReply(make(rows), {
        'Content-Type': mime,
        'Content-Disposition': `attachment; filename="Sales Report ${period}.${extension}"`,
      });
    },
  }),
];
