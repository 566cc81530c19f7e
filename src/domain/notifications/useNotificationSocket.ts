import { useEffect } from 'react';
import { readServerData } from '@/server/http/readServerData';
import { initializeSocket } from '@/server/realtime/socket';
import { useAuthStore } from '@/server/session/authStore';
import { isKitchenStaffUser } from '@/server/session/roles';
import { entityId } from '@/utils/ids';
import { loadInbox, mayLoadInbox, normalizeNotification } from './inbox';
import { useNotificationStore } from './notificationStore';
import { showToastDone, showToastSuccess } from './toastStore';

const PAGE = 30;
const LONGEST_SUBTITLE = 120;

/** Keeps the inbox of whoever is signed in up to date. */
export function useNotificationSocket(): void {
  const userId = useAuthStore(({ isAuthenticated, user }) => (isAuthenticated ? entityId(user) : ''));
  const mayLoad = useAuthStore(({ user }) => mayLoadInbox(user));

  useEffect(() => {
    if (!userId) return;
    const load = () => {
      // The inbox screen reports its own loads.
      if (mayLoad) loadInbox(PAGE).catch(() => undefined);
    };
    const socket = initializeSocket();
    let wasInterrupted = false;
    const join = () => {
      socket.emit('joinUser', userId);
      // What was sent while the line was down doesn't come later by itself.
      if (wasInterrupted) load();
    };
    const interrupt = () => {
      wasInterrupted = true;
    };
    socket.on('connect', join);
    socket.on('disconnect', interrupt);
    socket.on('newNotification', takeIn);
    load();
    if (socket.connected) join();
    return () => {
      socket.off('connect', join);
      socket.off('disconnect', interrupt);
      socket.off('newNotification', takeIn);
    };
  }, [userId, mayLoad]);
}

function takeIn(event: unknown): void {
  const notification = normalizeNotification(readServerData(event));
  const { notifications, prepend } = useNotificationStore.getState();
  if (!notification || notifications.some(({ _id }) => String(_id) === notification._id)) return;
  prepend(notification);
  const subtitle = String(notification.message).slice(0, LONGEST_SUBTITLE);
  // A cook has no inbox in which to find it later, so his toast always shows.
  const show = isKitchenStaffUser(useAuthStore.getState().user) ? showToastDone : showToastSuccess;
  show({ title: notification.title, subtitle, durationMs: 4_500 });
}
