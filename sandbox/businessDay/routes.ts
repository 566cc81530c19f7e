/*
 * Answers what day is open now and lists the days with their takings. Totals are not stored with a
 * day but added up from the paid orders at each request.
 */
import { Type } from '@sinclair/typebox';
import { Reply, type RouteDefinition, route } from '../core/route';
import { Paging, pageReply } from '../core/schemas';
import { currentDay, newestDays, openTodaysDay } from './days';
import { salesOf, totalsOf } from './sales';

export const businessDayRoutes: RouteDefinition[] = [
  route({
    method: 'GET',
    path: '/business-day/current',
    right: 'staff',
    query: Type.Object({ ensure: Type.Optional(Type.Boolean()) }),
    handle({ world, restaurant, user, query }) {
      // Must come before the reading below, so that the answer already shows a day opened here.
      if (query.ensure) openTodaysDay(world, restaurant, user);
      return new Reply(currentDay(world, restaurant));
    },
  }),
  route({
    method: 'GET',
    path: '/business-day',
    right: 'staff',
    query: Paging,
    handle({ world, restaurant, query }) {
      // Read once and then filtered for each day; a sale without a day has a null id and matches
      // none.
      const sales = salesOf(world, restaurant._id);
      const days = newestDays(world, restaurant._id).map(
        ({ _id, businessDate, status, openedAt, closedAt }) => ({
          _id,
          businessDate,
          status,
          openedAt,
          closedAt,
          ...totalsOf(sales.filter((sale) => sale.businessDayId === _id)),
        }),
      );
      return pageReply(days, query, 31);
    },
  }),
];
