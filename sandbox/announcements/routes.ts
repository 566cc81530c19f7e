import { Type } from '@sinclair/typebox';
import { notFound } from '../core/errors';
import { type Call, Reply, type RouteDefinition, route } from '../core/route';
import { FilledText, OneOf } from '../core/schemas';
import { packageFacts, packagePath } from './updatePackage';

function countEvent({ world, restaurant }: Call, subject: string, event: string): void {
  const known = world.eventCounts
    .all(restaurant._id)
    .find((one) => one.subject === subject && one.event === event);
  if (known) world.eventCounts.patch(known, { count: known.count + 1 });
  else world.eventCounts.insert({ restaurantId: restaurant._id, subject, event, count: 1 });
}

/** What the makers of the app tell its devices: announcements and new versions. */
export const announcementsRoutes: RouteDefinition[] = [
  route({
    method: 'GET',
    path: '/announcements/active',
    right: 'staff',
    handle: ({ world }) => new Reply({ announcement: world.options.announcement }),
  }),
  route({
    method: 'POST',
    path: '/announcements/track',
    right: 'staff',
    body: Type.Object({ announcementId: FilledText, event: OneOf('impression', 'dismissed', 'cta_clicked') }),
    handle: (call) => countEvent(call, call.body.announcementId, call.body.event),
  }),

  route({
    method: 'GET',
    path: '/app/version',
    right: 'public',
    handle({ world, headers }) {
      const { appVersion } = world.options;
      if (!appVersion) throw notFound('No version of the app is published.');
      return { apkUrl: `http://${headers.host}${packagePath}`, ...packageFacts, ...appVersion };
    },
  }),
  route({
    method: 'POST',
    path: '/app/update-events',
    right: 'staff',
    body: Type.Object({ event: FilledText }),
    handle: (call) => countEvent(call, 'update', call.body.event),
  }),
];
