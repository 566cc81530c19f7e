/*
 * Decides whom a notification concerns, shapes it for one user, and stores and sends new ones.
 * `notify` stores first and then sends each user concerned a row of his own, since `isRead`
 * depends on the reader.
 */
import type { User } from '../accounts/types';
import type { StoredRecord } from '../core/store';
import type { World } from '../core/world';
import type { Notification } from './types';

export const isFor = (user: User, { userId }: Notification): boolean =>
  userId === null || userId === user._id;

/** The notification as this user sees it. */
export const notificationRow = (user: User, notification: Notification) => ({
  _id: notification._id,
  title: notification.title,
  message: notification.message,
  type: notification.type,
  link: notification.link,
  isRead: notification.readBy.includes(user._id),
  createdAt: notification.createdAt,
  sender: notification.sender,
  restaurantBroadcast: notification.userId === null,
});

type NewNotification = Pick<Notification, 'restaurantId' | 'title' | 'message'> &
  Partial<Omit<Notification, keyof StoredRecord>> &
  Partial<StoredRecord>;

/** Stores a notification and tells everybody whom it concerns. */
export function notify(world: World, fresh: NewNotification): Notification {
  // `fresh` comes last and replaces the defaults. A member that is present but undefined would
  // replace them, too, so leave it out instead.
  const notification = world.notifications.insert({
    type: 'info',
    link: null,
    userId: null,
    readBy: [],
    sender: null,
    ...fresh,
  });
  // Only users of the notification's restaurant are told; a `userId` from elsewhere is stored, but
  // nobody hears of it.
  for (const user of world.users.all(notification.restaurantId)) {
    if (!isFor(user, notification)) continue;
    world.events.toUser(user._id, 'newNotification', notificationRow(user, notification));
  }
  return notification;
}
