import { useAuthStore } from '@/server/session/authStore';
import { getRestaurantId } from '@/server/session/authUser';
import { isOwnerRole } from '@/server/session/roles';
import type { AuthUser } from '@/server/session/user';
import { entityId } from '@/utils/ids';
import { isRecord, readFlag } from '@/utils/serverValues';
import { notificationAPI } from './api';
import { type InboxNotification, useNotificationStore } from './notificationStore';

const inbox = () => useNotificationStore.getState();

/** Others have no inbox on the server; what is sent to them arrives all the same. */
export const mayLoadInbox = (user: AuthUser | null | undefined): boolean =>
  isOwnerRole(user?.role) || getRestaurantId(user) !== null;

/** Rejects when the server doesn't give it; what was there stays. */
export async function loadInbox(limit: number): Promise<true> {
  const known = new Set(inbox().notifications.map(entityId));
  const { data: body } = await notificationAPI.getNotifications({ limit });
  if (!isRecord(body) || body.success === false || !Array.isArray(body.data)) {
    throw new Error('The server sent no list of notifications.');
  }
  // The list may have been read before what has arrived meanwhile.
  const arrived = inbox().notifications.filter((notification) => !known.has(entityId(notification)));
  inbox().setFromApi(body.data, Number(body.unreadCount) || 0);
  for (const notification of arrived.reverse()) inbox().prepend(notification);
  return true;
}

/** Null for what is no notification, or has no id to know it by. */
export function normalizeNotification(event: unknown): (InboxNotification & { title: string }) | null {
  const _id = entityId(event);
  if (!isRecord(event) || !_id) return null;
  return {
    _id,
    title: String(event.title ?? 'Notification'),
    message: String(event.message ?? ''),
    type: String(event.type ?? 'info'),
    link: event.link == null ? null : String(event.link),
    isRead: readFlag(event.isRead) === true,
    createdAt: event.createdAt ? String(event.createdAt) : undefined,
    sender: isRecord(event.sender) ? event.sender : null,
    restaurantBroadcast: readFlag(event.restaurantBroadcast) === true,
  };
}

/**
 * Whether the server keeps the user's read marks: only those of owners and their deputies. Others' marks last on this device
 * until they sign out.
 */
const isKeptByServer = () => isOwnerRole(useAuthStore.getState().user?.role);

export function markNotificationRead(id: string): void {
  inbox().markReadLocal(id);
  // If this fails, the mark still holds on this device.
  if (isKeptByServer()) notificationAPI.markAsRead(id).catch(() => undefined);
}

export function markAllNotificationsRead(): void {
  inbox().markAllReadLocal();
  if (isKeptByServer()) notificationAPI.markAllAsRead().catch(() => undefined);
}
