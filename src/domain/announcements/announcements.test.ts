/*
 * Checks when an announcement may be shown again and how a server record is read. Answers go
 * through the real persistence into the sandbox's storage, and the fake clock moves past the
 * stored rest times. Only the last test replaces the server's reply.
 */
import { sandbox } from '@/platform/sandbox';
import { apiClient } from '@/server/http/client';
import { announcementSessionMarkShown, clearAnnouncementSession } from '@/server/session/announcementSession';
import {
  applyAnnouncementDismissPersistence,
  fetchActiveAnnouncement,
  shouldShowAnnouncement,
} from './announcements';

const HOUR = 3_600_000;

beforeEach(() => {
  sandbox.reset();
  jest.useFakeTimers();
});

test('an answered announcement rests for its hours, or for good', async () => {
  const resting = { id: 'diwali', cooldownHours: 24 };
  const last = { id: 'survey', showOncePerDevice: true, cooldownHours: 1 };
  const endless = { id: 'news' };
  // One after the other: each answer reads the stored record, adds to it and writes it back, so
  // parallel ones could overwrite each other.
  for (const answered of [resting, last, endless]) await applyAnnouncementDismissPersistence(answered);

  expect(await shouldShowAnnouncement(endless)).toBe(true);
  // One millisecond short of 24 hours it still rests. At the exact end it is free, as the
  // comparison is a strict "earlier than".
  jest.advanceTimersByTime(24 * HOUR - 1);
  expect(await shouldShowAnnouncement(resting)).toBe(false);
  jest.advanceTimersByTime(1);
  expect(await shouldShowAnnouncement(resting)).toBe(true);
  // Its one hour is long over, so only the list of dismissed ids holds it back.
  expect(await shouldShowAnnouncement(last)).toBe(false);
});

test('one that is shown once a session comes back after a sign-out', async () => {
  const greeting = { id: 'hello', showOncePerSession: true };
  announcementSessionMarkShown('hello');
  expect(await shouldShowAnnouncement(greeting)).toBe(false);
  clearAnnouncementSession();
  expect(await shouldShowAnnouncement(greeting)).toBe(true);
});

test('broken records count as empty', async () => {
  // One record is valid JSON of the wrong shape, the other can't be parsed. The answer below then
  // has to replace both with usable ones.
  sandbox.memory('storage').set('tavolex_announcement_dismissed_ids', '{"no": "list"}');
  sandbox.memory('storage').set('tavolex_announcement_cooldown_until', 'no JSON');
  const announcement = { id: 'a', showOncePerDevice: true, cooldownHours: 1 };
  expect(await shouldShowAnnouncement(announcement)).toBe(true);
  await applyAnnouncementDismissPersistence(announcement);
  expect(await shouldShowAnnouncement(announcement)).toBe(false);
});

test('fields of another kind than expected come as text, or not at all', async () => {
  // The number 7 becomes text, while objects and null become empty. `ctaAction` is no record, so
  // both its parts are empty.
  const announcement = { id: 7, title: { en: 'Hello' }, tagLabel: 5, tagColor: null, ctaAction: 'url' };
  jest.spyOn(apiClient, 'get').mockResolvedValue({ data: { announcement } });
  expect(await fetchActiveAnnouncement()).toMatchObject({
    id: '7',
    title: '',
    tagLabel: '5',
    tagColor: '',
    ctaAction: { type: '', value: '' },
  });
});
