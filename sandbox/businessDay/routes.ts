import { Reply, type RouteDefinition, route } from '../core/route';
import { Paging, pageReply } from '../core/schemas';
import { currentDay, newestDays, salesOf } from './days';

export const businessDayRoutes: RouteDefinition[] = [
  route({
    method: 'GET',
    path: '/business-day/current',
    right: 'staff',
    handle: ({ world, restaurant }) =>
      new Reply(currentDay(world, restaurant._id, restaurant.settings.businessDayEnabled)),
  }),
  route({
    method: 'GET',
    path: '/business-day',
    right: 'staff',
    query: Paging,
    handle: ({ world, restaurant, query }) =>
      pageReply(
        newestDays(world, restaurant._id).map(({ _id, businessDate, status, openedAt, closedAt }) => ({
          _id,
          businessDate,
          status,
          openedAt,
          closedAt,
          ...salesOf(world, restaurant._id, businessDate),
        })),
        query,
        31,
      ),
  }),
];
