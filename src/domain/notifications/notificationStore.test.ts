/*
 * Checks how the inbox store merges the server's list with pushed notifications and with read
 * marks made on this device. Most cases turn on the unread count, which comes from the list when
 * that has unread entries and otherwise from the server's number.
 */
import { useNotificationStore as store } from './notificationStore';

const inbox = () => store.getState();
const rows = (...ids: string[]) => ids.map((_id) => ({ _id, isRead: false }));

beforeEach(() => inbox().reset());

test('the server counts what lies beyond its page, the list counts itself', () => {
  inbox().setFromApi([{ _id: 'a', isRead: true }], 7);
  expect(inbox().unreadCount).toBe(7);
  inbox().setFromApi(rows('a', 'b', 'c'), 12);
  expect(inbox().unreadCount).toBe(3);
});

test('what was read here stays read when the server sends it as unread', () => {
  inbox().setFromApi(rows('a', 'b'), 2);
  inbox().markReadLocal('a');
  inbox().markReadLocal('later');
  // The id "later" was marked before it was ever listed; the mark is remembered and applies on
  // arrival, which leaves only b unread.
  inbox().setFromApi(rows('later', 'a', 'b'), 3);
  expect(inbox().notifications.map((entry) => entry.isRead)).toEqual([true, true, false]);
  expect(inbox().unreadCount).toBe(1);
  inbox().markAllReadLocal();
  inbox().prepend({ _id: 'new' });
  expect(inbox().unreadCount).toBe(1);
});

test('the badge doesn’t come back though the server still counts what was read here', () => {
  inbox().setFromApi(rows('a', 'b'), 2);
  inbox().markReadLocal('a');
  inbox().markReadLocal('b');
  inbox().setFromApi(rows('a', 'b'), 2);
  expect(inbox().unreadCount).toBe(0);
  // Two of the server's 9 are read here already, so 9 - 2 = 7 remain beyond the list.
  inbox().setFromApi(rows('a', 'b'), 9);
  expect(inbox().unreadCount).toBe(7);
  inbox().markAllReadLocal();
  inbox().setFromApi(rows('a', 'b'), 9);
  expect(inbox().unreadCount).toBe(0);
  inbox().setFromApi(rows('new', 'a', 'b'), 10);
  expect(inbox().unreadCount).toBe(1);
});

test('a pushed notification comes first, once, and the list keeps 50', () => {
  const before = inbox();
  inbox().prepend({ _id: '' });
  // The very same state object comes back, so subscribers aren't notified.
  expect(inbox()).toBe(before);
  inbox().setFromApi(rows(...Array.from({ length: 50 }, (_, index) => `n${index}`)), 80);
  inbox().prepend({ _id: 'n3' });
  expect(inbox().notifications[0]?._id).toBe('n0');
  inbox().prepend({ _id: 'new' });
  expect(inbox().notifications).toHaveLength(50);
  // The new entry pushes out n49. The count is taken anew from the 50 listed entries.
  expect(inbox()).toMatchObject({ unreadCount: 50, loaded: true });
  expect(inbox().notifications[0]?._id).toBe('new');
});
