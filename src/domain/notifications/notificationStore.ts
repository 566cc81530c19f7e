/*
 * Holds the notification inbox in memory and keeps its unread count in step with the list. Lists
 * from the server and single pushed entries both flow in here, and the ids read on this device are
 * laid over each server list, so that a late answer can't make an entry unread again. These marks
 * grow until a reset, which empties everything.
 */
import { create } from 'zustand';
import { forgetAfter } from '@/server/session/lifetimes';

/** A notification of the server's inbox. Fields other than these two are carried through unchanged. */
export interface InboxNotification {
  _id: string;
  isRead?: boolean;
  [field: string]: unknown;
}

/**
 * Applied when an entry is prepended; a list from the server is taken at its full length.
 */
const MAX_LISTED = 50;

interface Inbox {
  /** Newest first. */
  notifications: InboxNotification[];
  unreadCount: number;
  loaded: boolean;
  /** Marked read on this device; the server may not know it yet and send them as unread again. */
  locallyReadIds: ReadonlySet<string>;
  /** All were marked read on this device, also those beyond the list. */
  isAllRead: boolean;
}

interface Actions {
  /** `serverUnreadCount` also counts notifications beyond the page it came with. */
  setFromApi(list: InboxNotification[], serverUnreadCount: number): void;
  prepend(notification: InboxNotification): void;
  markReadLocal(id: string): void;
  markAllReadLocal(): void;
  reset(): void;
}

/**
 * A missing id becomes an empty string, which prepend turns away.
 */
const idOf = (notification: InboxNotification) => String(notification._id ?? '');

const countUnread = (list: InboxNotification[], readIds: ReadonlySet<string>) =>
  list.filter((entry) => !entry.isRead && !readIds.has(idOf(entry))).length;

const markRead = (list: InboxNotification[], readIds: ReadonlySet<string>) =>
  list.map((entry) => (readIds.has(idOf(entry)) ? { ...entry, isRead: true } : entry));

/**
 * The set in here is shared by every reset, so updates must build a new set and not add to this
 * one.
 */
const empty: Inbox = {
  notifications: [],
  unreadCount: 0,
  loaded: false,
  locallyReadIds: new Set(),
  isAllRead: false,
};

export const useNotificationStore = create<Inbox & Actions>()((set) => ({
  ...empty,

  setFromApi: (list, serverUnreadCount) =>
    set(({ locallyReadIds, isAllRead }) => {
      const notifications = markRead(list, locallyReadIds);
      // Counted on the raw list, because in the marked copy these entries are read already and the
      // result would be 0.
      const readOnlyHere = list.filter((entry) => !entry.isRead && locallyReadIds.has(idOf(entry))).length;
      const beyondList = isAllRead ? 0 : Math.max(0, serverUnreadCount - readOnlyHere);
      // The server's number counts only when the listed entries are all read: with 3 unread in the
      // list and 12 from the server the result is 3.
      const unreadCount = countUnread(notifications, locallyReadIds) || beyondList;
      return { notifications, unreadCount, loaded: true };
    }),

  prepend: (notification) =>
    set((state) => {
      const id = idOf(notification);
      if (!id || state.notifications.some((entry) => idOf(entry) === id)) return state;
      const notifications = [notification, ...state.notifications].slice(0, MAX_LISTED);
      return { notifications, unreadCount: countUnread(notifications, state.locallyReadIds), loaded: true };
    }),

  markReadLocal: (id) =>
    set((state) => {
      const locallyReadIds = new Set(state.locallyReadIds).add(String(id));
      const notifications = markRead(state.notifications, locallyReadIds);
      return { notifications, locallyReadIds, unreadCount: countUnread(notifications, locallyReadIds) };
    }),

  markAllReadLocal: () =>
    set((state) => {
      // Keeps the earlier ids as well, since some may belong to entries that aren't listed now.
      const locallyReadIds = new Set([...state.locallyReadIds, ...state.notifications.map(idOf)]);
      const notifications = markRead(state.notifications, locallyReadIds);
      return { notifications, locallyReadIds, isAllRead: true, unreadCount: 0 };
    }),

  reset: () => set(empty),
}));

forgetAfter('session', useNotificationStore.getState().reset);
