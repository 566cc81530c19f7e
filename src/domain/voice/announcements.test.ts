/*
 * Checks what staff hear and feel when orders, additions, guests' arrivals and failed tickets come
 * in, and that nothing is announced twice. Everything that reaches the device goes through the
 * sandbox, which records the calls; `said` and `count` read them back. `start` loads the modules
 * afresh to play a restart of the app, while the sandbox keeps its records and its storage, so
 * totals run on across a restart within a test. Speech may wait for timers, which is why
 * announcements are usually awaited through `heard`.
 */
import type { PosOrder } from '@/domain/orders/types';
import { sandbox } from '@/platform/sandbox';

/** The modules as after a start of the app; what the device stores is still there. */
function start() {
  // Drops what the modules hold in memory, so after a second `start` only stored marks can prevent
  // a repetition.
  jest.resetModules();
  // Hands the reloaded modules the sandbox that this test imported. With one of their own, their
  // calls wouldn't show up in `said` and `count`.
  jest.doMock('@/platform/sandbox', () => ({ sandbox }));
  const { useNotificationPreferencesStore } = require('@/domain/notifications/notificationPreferencesStore');
  const voice: typeof import('./orderAnnouncements') = require('./orderAnnouncements');
  const alert: typeof import('./guestQrAlert') = require('./guestQrAlert');
  const failure: typeof import('./kotPrintFailed') = require('./kotPrintFailed');
  const push: typeof import('./pushAnnouncement') = require('./pushAnnouncement');
  // Required along with the others so that it is the same instance they use; a store imported at
  // the top would be a different one after the reset.
  const { useAuthStore }: typeof import('@/server/session/authStore') = require('@/server/session/authStore');
  return {
    useAuthStore,
    preferences: useNotificationPreferencesStore,
    ...voice,
    ...alert,
    ...failure,
    ...push,
  };
}

const said = () =>
  sandbox.calls.filter(({ name }) => name === 'speech.speak').map(({ args }) => args as [string, object]);
/**
 * Counts from the last `sandbox.reset()`, not from the last `start`.
 */
const count = (call: string) => sandbox.calls.filter(({ name }) => name === call).length;

const order: PosOrder = {
  _id: 'order-1',
  orderType: 'dine-in',
  createdBy: 'waiter',
  table: { tableNumber: 'T4' },
  items: [{ name: 'Naan', quantity: 2 }],
};

let app: ReturnType<typeof start>;
beforeEach(() => {
  jest.useFakeTimers({ now: 1_700_000_000_000 });
  // Before `start`, so that the modules find no marks from the test before.
  sandbox.reset();
  app = start();
});
afterAll(() => jest.useRealTimers());

/** Lets an announcement run to its words. */
const heard = async (announcing: Promise<unknown>) => {
  // The clock must move before the wait: a promise that hangs on a fake timer would otherwise
  // never settle.
  await jest.advanceTimersByTimeAsync(300);
  await announcing;
};

test('an order is announced once, in the listener’s language, also after a restart', async () => {
  // Two kinds of announcement for one order, begun together: the first one speaks and the other
  // keeps quiet, so the claim on the order can't wait until the words are out.
  await heard(Promise.all([app.announceKotOrderVoice(order), app.announceNewQrOrder(order)]));
  expect(said()).toEqual([
    [
      'स्टाफ द्वारा नया ऑर्डर दर्ज किया गया है। टेबल नंबर 4। दो Naan।',
      { language: 'hi-IN', rate: 0.9, pitch: 1, volume: 1 },
    ],
  ]);
  expect(count('sound.playChime')).toBe(1);

  app = start();
  // The volume of 1.4 is brought down to 1 in the call below.
  app.preferences.setState({ voiceLanguage: 'en', voiceVolume: 1.4 });
  await heard(app.announceKotOrderVoice(order));
  await heard(app.announceKotOrderVoice({ ...order, _id: 'order-2' }));
  await heard(app.announceKotOrderVoice({ ...order, _id: undefined }));
  // Only `order-2` is new here: `order-1` was announced before the restart, and an order without
  // an id isn't announced at all.
  expect(said().slice(1)).toEqual([
    [
      'New order entered by staff। table number 4। two Naan।',
      { language: 'en-US', rate: 0.95, pitch: 1, volume: 1 },
    ],
  ]);

  // The mark on an order holds for less than 24 hours: exactly a day later `order-1` is announced
  // again.
  jest.setSystemTime(Date.now() + 86_400_000);
  await heard(app.announceKotOrderVoice(order));
  expect(said()).toHaveLength(3);
});

test('an addition is announced once for its key', async () => {
  const addOn = { orderId: 'order-1', version: 2, tableName: 'T4', addOnItems: order.items };
  // Each key is used twice and speaks once, which makes two sentences. Without a `dispatchKey` a
  // repetition is still recognised, but apart from the one that had a key.
  for (const key of ['qr-kot:order-1:ADD:2', undefined]) {
    await heard(app.announceQrOrderAddOn({ ...addOn, dispatchKey: key }));
    await heard(app.announceQrOrderAddOn({ ...addOn, dispatchKey: key }));
  }
  // With neither a key nor an order there is nothing to tell a repetition by, and nothing is said.
  await heard(app.announceQrOrderAddOn({ addOnItems: order.items }));
  expect(said().map(([text]) => text)).toEqual(
    Array(2).fill('टेबल नंबर 4 से अतिरिक्त ऑर्डर प्राप्त हुआ है। दो Naan।'),
  );
});

test('staff’s own announcement leaves guests’ orders out', async () => {
  await heard(app.announceStaffKotOrder({ ...order, customerTableQrOrder: true }));
  await heard(app.announceStaffKotOrder({ ...order, onlineOrder: true }));
  expect(said()).toEqual([]);
  await heard(app.announceStaffKotOrder(order));
  expect(said()).toHaveLength(1);
});

// Functions, because this table is built before `beforeEach` has set `app`.
test.each<[string, () => void]>([
  ['silent mode', () => app.preferences.setState({ mode: 'silent' })],
  ['a mute by hand', () => app.preferences.getState().muteUntilManual()],
  ['a timed mute', () => app.preferences.getState().muteForMinutes(10)],
])('in %s nothing is heard or felt, and all of it is still to come afterwards', async (_mute, mute) => {
  mute();
  const everything = () =>
    Promise.all([
      app.announceKotOrderVoice(order),
      app.announceQrOrderAddOn({ orderId: 'order-1' }),
      app.playGuestQrIncomingAlert({ dedupeKey: 'k' }),
      app.announceKotPrintFailed({ force: true }),
    ]);
  await heard(everything());
  // Only what can be heard or felt counts; the sandbox records other calls as well.
  expect(sandbox.calls.filter(({ name }) => /^(sound|speech|haptics)/.test(name))).toEqual([]);

  // The cases mute in different ways, so both the mode and the mutes are undone.
  app.preferences.getState().setMode('important');
  app.preferences.getState().unmuteAll();
  await heard(everything());
  // The same calls with the same keys now make three sentences and two vibrations: a muted
  // announcement must not be marked as made.
  expect([said().length, count('haptics.vibrate')]).toEqual([3, 2]);
});

test('in the background nothing is said, and the order is announced when it comes again in front', async () => {
  sandbox.set('appState.current', 'background');
  await heard(app.announceKotOrderVoice(order));
  expect(said()).toEqual([]);
  sandbox.set('appState.current', 'active');
  await heard(app.announceKotOrderVoice(order));
  expect(said()).toHaveLength(1);
});

test('what the background worker has said is not said again in front', async () => {
  const data = {
    orderId: 'order-1',
    tableName: 'T4',
    kotPayload: JSON.stringify({ lines: [{ name: 'Naan', quantity: 2 }] }),
  };
  app.preferences.setState({ voiceLanguage: 'en' });
  // Gives the words back instead of speaking them, and marks the order as announced at the same
  // time. So the call in front stays silent, and a second push for the same order yields null.
  expect(app.spokenTextOfPush(data)).toMatchObject({
    text: 'New QR order received। table number 4। two Naan।',
    language: 'en-US',
  });
  await heard(app.announceKotOrderVoice(order));
  expect(said()).toEqual([]);
  expect(app.spokenTextOfPush(data)).toBeNull();
});

test('in the background a cook at the bar hears of the bar’s dishes only', () => {
  app.preferences.setState({ voiceLanguage: 'en' });
  app.useAuthStore.setState({ user: { role: 'crew', staffRole: 'COOK', kitchenStation: 'bar' } });
  const line = (name: string, kitchenStation: string) => ({ name, quantity: 1, kitchenStation });
  // Each push has its own order id; with the same one, the second would count as already
  // announced.
  const textOf = (orderId: string, ...lines: object[]) =>
    app.spokenTextOfPush({ orderId, kotPayload: JSON.stringify({ lines }) })?.text;
  expect(textOf('1', line('Naan', 'kitchen'))).toBeUndefined();
  // The kitchen's Naan is left out, and without a table name the sentence has no table either.
  expect(textOf('2', line('Naan', 'kitchen'), line('Tea', 'bar'))).toBe('New QR order received। one Tea।');
});

test('an announcement can be repeated, once by itself and again when asked for', async () => {
  expect([app.hasLastQrAnnouncement(), app.repeatLastQrAnnouncement()]).toEqual([false, false]);
  app.preferences.setState({ repeatQrAnnouncementOnce: true });
  await heard(app.announceKotOrderVoice(order));
  // The repetition by itself comes within these 15.3 seconds. The minute after it brings no other,
  // or the total below would be more than three.
  await jest.advanceTimersByTimeAsync(15_300);
  expect(said()).toHaveLength(2);
  await jest.advanceTimersByTimeAsync(60_000);
  app.preferences.getState().muteUntilManual();
  // Asked for by hand, a repetition is heard even while muted.
  expect(app.repeatLastQrAnnouncement()).toBe(true);
  await jest.advanceTimersByTimeAsync(300);
  expect(said()).toHaveLength(3);
  expect(said()[2]).toEqual(said()[0]);
  // Three times the words but two chimes: one of the repetitions comes without.
  expect(count('sound.playChime')).toBe(2);

  // Speaks at once, without the clock moving, and under the same mute.
  app.speakTestAnnouncement();
  expect(said()[3]?.[0]).toContain('टेबल नंबर 12। एक पनीर बटर मसाला, दो बटर नान');
});

test('a guest’s arrival vibrates once for each key within a day', async () => {
  const alert = (dedupeKey?: string) => app.playGuestQrIncomingAlert({ dedupeKey });
  // Spaces around a key don't count, so ' k ' repeats 'k'. Calls with a missing or empty key can't
  // be told apart and vibrate each time.
  expect(await Promise.all([alert('k'), alert(' k '), alert(), alert('')])).toEqual([
    true,
    false,
    true,
    true,
  ]);
  app = start();
  expect([await app.hasGuestQrAlertFired('k'), await alert('k')]).toEqual([true, false]);
  jest.setSystemTime(Date.now() + 86_400_000);
  // Asking whether an alert has fired doesn't mark it: the answer is false, and the alert right
  // after still vibrates.
  expect([await app.hasGuestQrAlertFired('k'), await alert('k')]).toEqual([false, true]);
});

test('failed tickets warn every 12 seconds at most, unless somebody waits for one', async () => {
  await app.announceKotPrintFailed();
  jest.setSystemTime(Date.now() + 5_000);
  await app.announceKotPrintFailed();
  expect(said()).toHaveLength(1);
  // A forced warning speaks inside the 12 seconds and starts them anew: 11,999 ms after it there
  // is silence, at 12,000 ms the next warning comes.
  await app.announceKotPrintFailed({ force: true });
  jest.setSystemTime(Date.now() + 11_999);
  await app.announceKotPrintFailed();
  expect(said()).toHaveLength(2);
  jest.setSystemTime(Date.now() + 1);
  await app.announceKotPrintFailed();
  expect(said()).toHaveLength(3);
  // The device's clock was wrong, and has been set right.
  jest.setSystemTime(Date.now() - 3_600_000);
  // The last warning now lies almost an hour in the future. Such a time must not hold warnings
  // back until the clock has caught up.
  await app.announceKotPrintFailed();
  expect(said()).toHaveLength(4);
});

test('a device that stores nothing still announces', async () => {
  sandbox.fail('storage.getItem', 'broken');
  sandbox.fail('storage.setItem', 'broken');
  await heard(app.announceKotOrderVoice(order));
  await heard(app.announceKotOrderVoice(order));
  // Storage fails for reading and writing, yet the second call stays silent: while the app runs,
  // memory is enough to recognise the order.
  expect(said()).toHaveLength(1);
});
