/*
 * Checks which notifications may pop up, sound, speak or vibrate, and how these choices are stored
 * and read back. The tests share one module-wide store, so each starts from a snapshot taken
 * before the first change. The clock is faked and stands still unless a test moves it, which makes
 * the end of a timed mute exact to the millisecond.
 */
import { sandbox } from '@/platform/sandbox';
import { storage } from '@/platform/storage';
import { formatDeviceTime } from '@/utils/timeFormatter';
import {
  canPlayNotificationSound,
  canPlayVoiceAnnouncement,
  canVibrateForNotification,
  formatMuteStatusLabel,
  isNotificationFeedbackMuted,
  onWorkerPreferencesChange,
  useNotificationPreferencesStore as store,
} from './notificationPreferencesStore';

const MINUTE = 60_000;
/**
 * Must equal the key under which the store persists itself, or the storage tests would edit a
 * record that the store doesn't read.
 */
const KEY = 'tavolex-notification-preferences-v1';
const now = Date.parse('2025-03-05T08:35:00Z');
const initial = store.getState();
const prefs = () => store.getState();

beforeEach(() => {
  jest.useFakeTimers({ now });
  sandbox.reset();
  // With true the snapshot replaces the state instead of being merged into it. It came from
  // getState, so it holds the actions too.
  store.setState(initial, true);
});
afterAll(() => jest.useRealTimers());

test('which toasts may pop up', () => {
  const table = (['full', 'important', 'silent'] as const).map((mode) => {
    prefs().setMode(mode);
    return ['critical', 'high', 'medium', 'low', 'normal'].filter((priority) =>
      prefs().canPopup(priority, 'kot_events'),
    );
  });
  expect(table).toEqual([['critical', 'high', 'medium'], ['critical', 'high'], ['critical']]);

  // The category is checked before the priority, so even a critical toast fails when its category
  // is off or, being unknown, has no entry.
  expect(prefs().canPopup('critical', 'marketing')).toBe(false);
  expect(prefs().canPopup('critical', 'unheard_of')).toBe(false);
  prefs().setCategoryEnabled('marketing', true);
  prefs().setCategoryEnabled('kot_events', false);
  prefs().setCategoryEnabled('billing_events', false);
  // The mode is still silent from the loop above, so critical is the one priority that can pass
  // here.
  const allowed = ['marketing', 'kot_events', 'billing_events'].filter((name) =>
    prefs().canPopup('critical', name),
  );
  expect(allowed).toEqual(['marketing', 'billing_events']);
  expect(prefs().categories.billing_events).toBe(true);
});

test.each<[string, () => void, { sound: boolean; voice: boolean; vibration: boolean }]>([
  ['at first', () => {}, { sound: true, voice: true, vibration: true }],
  ['in mode silent', () => prefs().setMode('silent'), { sound: false, voice: false, vibration: false }],
  ['muted by hand', () => prefs().muteUntilManual(), { sound: false, voice: false, vibration: false }],
  ['muted for a time', () => prefs().muteForMinutes(30), { sound: false, voice: false, vibration: false }],
  ['without chime', () => prefs().setSoundAlerts(false), { sound: false, voice: true, vibration: true }],
  ['without vibration', () => prefs().setVibrations(false), { sound: true, voice: true, vibration: false }],
  [
    'without announcements',
    () => prefs().setQrVoiceAnnouncements(false),
    { sound: true, voice: false, vibration: true },
  ],
  [
    'without a voice language',
    () => prefs().setVoiceLanguage('off'),
    { sound: true, voice: false, vibration: true },
  ],
])('feedback %s', (_when, change, expected) => {
  change();
  expect({
    sound: canPlayNotificationSound(),
    voice: canPlayVoiceAnnouncement(),
    vibration: canVibrateForNotification(),
  }).toEqual(expected);
  // Muting never keeps a toast off screen.
  expect(prefs().canPopup('critical', 'qr_orders')).toBe(true);
});

// Minutes are rounded, then raised to at least 1: 2.5 gives 3, -5 gives 1, and a word counts as 0
// and so gives 1.
test.each<[number | string, number]>([
  [30, 30],
  [2.5, 3],
  [0, 1],
  [-5, 1],
  ['soon', 1],
])('muting for %p minutes lasts %d', (asked, minutes) => {
  prefs().muteForMinutes(asked);
  jest.setSystemTime(now + minutes * MINUTE - 1);
  expect(isNotificationFeedbackMuted()).toBe(true);
  // The mute is over at its very end, not a millisecond later. Asking for the sound also clears
  // the expired time, so the check for null must follow it.
  jest.setSystemTime(now + minutes * MINUTE);
  expect(canPlayNotificationSound()).toBe(true);
  expect(prefs().muteUntil).toBeNull();
});

test('the volume stays between 0 and 1', () => {
  const stored = [0.4, 1.7, -0.2, 'loud'].map((value) => {
    prefs().setVoiceVolume(value);
    return prefs().voiceVolume;
  });
  // Numbers are cut to the range; what is no number becomes full volume.
  expect(stored).toEqual([0.4, 1, 0, 1]);
});

test('the status tells the stronger mute', () => {
  expect(formatMuteStatusLabel(now + MINUTE, true)).toBe('Muted until you turn sound back on');
  expect(formatMuteStatusLabel(now + MINUTE, false)).toBe(`Muted until ${formatDeviceTime(now + MINUTE)}`);
  expect(formatMuteStatusLabel(now, false)).toBe('Sound on — notifications still arrive silently when muted');
});

test('preferences survive a restart, and a category unknown to them keeps its default', async () => {
  prefs().muteUntilManual();
  const kept = JSON.parse((await storage.getItem(KEY)) ?? '');
  expect(Object.keys(kept.state)).toHaveLength(14);
  kept.state.categories = { staff_events: false };

  // Must come before the write below: changing the store persists it too and would overwrite the
  // edited record.
  store.setState(initial, true);
  await storage.setItem(KEY, JSON.stringify(kept));
  await store.persist.rehydrate();
  expect(prefs()).toMatchObject({
    qrVoiceMuted: true,
    categories: { staff_events: false, kot_events: true, marketing: false },
  });
});

test('a device that refuses to store them changes nothing on screen', async () => {
  sandbox.fail('storage.setItem', 'disk full');
  prefs().setMode('silent');
  await Promise.resolve();
  expect(prefs().mode).toBe('silent');
});

test('the background worker is told of what concerns it, once a change', () => {
  const told = jest.fn();
  const stop = onWorkerPreferencesChange(told);
  prefs().muteForMinutes(10);
  prefs().setVibrations(false);
  expect(told).toHaveBeenCalledTimes(2);
  // Nothing is told here: the first call sets the value that is already there, and volume and
  // categories aren't among the worker's fields.
  prefs().setVibrations(false);
  prefs().setVoiceVolume(0.5);
  prefs().setCategoryEnabled('marketing', true);
  expect(told).toHaveBeenCalledTimes(2);
  stop();
  // This changes muteUntil back to null and would be a third call if the listener were still
  // subscribed.
  prefs().unmuteAll();
  expect(told).toHaveBeenCalledTimes(2);
});

test('a mute that was stored until a time beyond all calendars is none', async () => {
  await storage.setItem(KEY, JSON.stringify({ state: { mode: 'full', muteUntil: 6e17 }, version: 0 }));
  await store.persist.rehydrate();
  // The mode differs from the default, which shows that the record was read and its mute time
  // alone was dropped.
  expect(prefs()).toMatchObject({ mode: 'full', muteUntil: null });
});
