/*
 * Renders the mute sheet inside the app's providers and checks it against the real preferences
 * store. Each test presses what a user would press, then reads the store, the onClose mock or the
 * sheet's title. Fake timers hold the clock at a fixed time, so an expected mute end can be
 * calculated exactly.
 */
import { act, fireEvent, screen } from '@testing-library/react-native';
import { useNotificationPreferencesStore as store } from '@/domain/notifications/notificationPreferencesStore';
import { renderInApp } from '@/testing/renderInApp';
import { NotificationMuteSheet } from './NotificationMuteSheet';

const MINUTE = 60_000;
const now = Date.parse('2025-03-05T08:35:00Z');
const onClose = jest.fn();
const press = (name: string) => fireEvent.press(screen.getByRole('button', { name }));

// The store is shared by all tests, so mode and mutes are reset before rendering; otherwise a mute
// left by one test would hide the buttons that the next one presses.
beforeEach(async () => {
  jest.useFakeTimers({ now });
  store.getState().setMode('important');
  store.getState().unmuteAll();
  onClose.mockClear();
  await renderInApp(<NotificationMuteSheet open onClose={onClose} />);
});
afterAll(() => jest.useRealTimers());

test.each<[string, { muteUntil: number | null; qrVoiceMuted: boolean }]>([
  ['Mute for 30 minutes', { muteUntil: now + 30 * MINUTE, qrVoiceMuted: false }],
  ['Mute for 1 hour', { muteUntil: now + 60 * MINUTE, qrVoiceMuted: false }],
  ['Mute until manually enabled', { muteUntil: null, qrVoiceMuted: true }],
])('"%s" mutes and closes', (name, expected) => {
  press(name);
  expect(store.getState()).toMatchObject(expected);
  expect(onClose).toHaveBeenCalledTimes(1);
});

// Spaces are trimmed, so ' 1.5 ' gives 1.5 × 60 = 90 minutes. A tiny positive value still mutes
// for one whole minute. Null marks input that is refused.
test.each([
  [' 1.5 ', 90],
  ['0.001', 1],
  ['0', null],
  ['', null],
  ['1,5', null],
  ['-2', null],
  ['9999999999', null],
])('%p hours mute for %p minutes', (hours, minutes) => {
  press('Mute for custom hours');
  fireEvent.changeText(screen.getByLabelText('Hours'), hours);
  press('Apply');
  // For a refused input `minutes && …` stays null, so the store must still be unmuted and the
  // sheet still open.
  expect(store.getState().muteUntil).toBe(minutes && now + minutes * MINUTE);
  expect(onClose).toHaveBeenCalledTimes(minutes ? 1 : 0);
});

test('a mute that runs out shows as ended within half a minute', () => {
  act(() => store.getState().muteForMinutes(1));
  expect(screen.getByRole('header', { name: 'Notifications muted' })).toBeTruthy();
  // The mute ends after 60 seconds; the further 30 are the longest the title may lag behind.
  act(() => jest.advanceTimersByTime(MINUTE + 30_000));
  expect(screen.getByRole('header', { name: 'Notifications on' })).toBeTruthy();
});

// Unmuting clears mutes, not the mode, so the sheet closes and its status text explains why it is
// still silent.
test('mode "silent" stays muted when the sound is turned on', async () => {
  await act(async () => store.getState().setMode('silent'));
  press('Turn sound on');
  expect(onClose).toHaveBeenCalledTimes(1);
  expect(screen.getByText('Sound on — notifications still arrive silently when muted')).toBeTruthy();
});
