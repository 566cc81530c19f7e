/*
 * Lets users list their notifications and mark them as read, and adds a control that writes new
 * ones from outside the app. The routes all start from `notificationsOf`, so a user can neither
 * see nor mark what is addressed to somebody else. Read marks are user ids in the record's
 * `readBy`, and the unread count is worked out from them on each request instead of being stored.
 */
import { Type } from '@sinclair/typebox';
import { notFound } from '../core/errors';
import {
  type Call,
  type ControlDefinition,
  control,
  Reply,
  type RouteDefinition,
  route,
} from '../core/route';
import { FilledText, OneOf, Paging, pageReply } from '../core/schemas';
import { mainRestaurantId } from '../core/seeding';
import { newestFirst } from '../core/store';
import { isFor, notificationRow, notify } from './notify';
import type { Notification } from './types';

type Caller = Pick<Call, 'world' | 'restaurant' | 'user'>;

const notificationsOf = ({ world, restaurant, user }: Caller): Notification[] =>
  newestFirst(world.notifications.all(restaurant._id)).filter((one) => isFor(user, one));

const countUnread = (call: Caller): number =>
  notificationsOf(call).filter(({ readBy }) => !readBy.includes(call.user._id)).length;

/**
 * The set keeps the marks of other readers and makes a second reading harmless: the user's id is
 * in the list once.
 */
function markRead({ world, user }: Caller, notification: Notification): void {
  const readBy = new Set([...notification.readBy, user._id]);
  world.notifications.patch(notification, { readBy: [...readBy] });
}

export const notificationsRoutes: RouteDefinition[] = [
  route({
    method: 'GET',
    path: '/notifications',
    right: 'staff',
    query: Paging,
    handle(call) {
      const rows = notificationsOf(call).map((one) => notificationRow(call.user, one));
      // The count covers all of the user's notifications, not just those on the page.
      return new Reply({ ...pageReply(rows, call.query, 30).members, unreadCount: countUnread(call) });
    },
  }),
  route({
    method: 'PUT',
    path: '/notifications/read-all',
    right: 'staff',
    handle(call) {
      for (const one of notificationsOf(call)) markRead(call, one);
      // Everything the user can see has just been marked, so nothing needs counting.
      return { unreadCount: 0 };
    },
  }),
  route({
    method: 'PUT',
    path: '/notifications/:id/read',
    right: 'staff',
    handle(call) {
      // Searching only the caller's own gives another user's notification the same answer as an
      // unknown id.
      const notification = notificationsOf(call).find(({ _id }) => _id === call.params.id);
      if (!notification) throw notFound('Notification not found.');
      markRead(call, notification);
      // Counted after the marking, so the one just read is no longer in it.
      return { unreadCount: countUnread(call) };
    },
  }),
];

export const notificationsControls: ControlDefinition[] = [
  // Administrators write notifications outside the app: storing one is sending it.
  control({
    method: 'POST',
    path: '/data/notifications',
    body: Type.Object({
      restaurantId: Type.Optional(Type.String()),
      userId: Type.Optional(Type.Union([Type.String(), Type.Null()])),
      title: FilledText,
      message: Type.Optional(Type.String()),
      type: Type.Optional(OneOf('info', 'warning', 'error', 'success', 'announcement')),
      link: Type.Optional(Type.Union([Type.String(), Type.Null()])),
      sender: Type.Optional(Type.Union([Type.Object({ name: Type.String() }), Type.Null()])),
      readBy: Type.Optional(Type.Array(Type.String())),
      createdAt: Type.Optional(Type.String()),
    }),
    // `notify` requires a restaurant and a message, so both are filled in here; the other defaults
    // are its own.
    handle: ({ world, body }) =>
      notify(world, {
        ...body,
        restaurantId: body.restaurantId ?? mainRestaurantId,
        message: body.message ?? '',
      }),
  }),
];
