/*
 * Drives the print worker with a fake notifier and the sandbox, and checks what was printed, shown
 * and spoken. Each start loads the worker's modules afresh but hands them the same sandbox, so
 * memory is lost while stored settings remain, as after a real restart. `beforeEach` saves the
 * settings through one start; a test then starts the script again and calls the `PushWorker` that
 * this start registered.
 */
import { sandbox } from '@/platform/sandbox';
import type { PushWorker, QrNotificationAction } from '@/platform/types';
import type { GuestOrderNotification, NotificationTap, PrintWorkerConfig } from './types';
import type { PrintWorkerHooks } from './worker';

/**
 * Jest moves `jest.mock` above the other statements and lets its factory use outer variables only
 * when their names begin with `mock`.
 */
const mockShown: GuestOrderNotification[] = [];
const mockDevice: { lastTap: NotificationTap | null; tap: (tap: NotificationTap) => void } = {
  lastTap: null,
  tap: () => {},
};

jest.mock('./notifier', () => ({
  notifier: {
    show: async (notification: GuestOrderNotification) => void mockShown.push(notification),
    // Every start registers its own listener, so `tap` reaches the script that was started last.
    onTap: (listener: typeof mockDevice.tap) => {
      mockDevice.tap = listener;
    },
    readTap: (response: NotificationTap) => response,
    takeLastTap: () => mockDevice.lastTap,
  },
}));

const CONFIG: PrintWorkerConfig = {
  apiBaseUrl: 'https://api.example',
  accessToken: 'secret-token',
  sessionGeneration: 1,
  sessionId: 's1',
  printerAddress: 'tcp://192.168.1.50',
  paperWidth: 42,
  enabled: true,
  qrVoiceMuted: false,
  muteUntil: 0,
  soundAlerts: true,
  vibrationsEnabled: true,
  qrVoiceAnnouncements: true,
  repeatQrVoiceOnce: false,
  deviceId: 'd1',
};
const ORDER = {
  type: 'QR_ORDER',
  orderId: 'o1',
  printJobId: 'j1',
  kotPayload: '{"lines":[{}]}',
  tableName: 'T5',
};
const PRINT_NOW: QrNotificationAction = { ...ORDER, action: 'print_now' };

const print = jest.fn(async () => true);
const action = jest.fn(async () => {});
const hooks: PrintWorkerHooks = {
  isGuestOrder: (data) => data.type === 'QR_ORDER',
  print,
  spokenText: () => ({ text: 'New order, table 5', language: 'en-US' }),
  action,
};

/** The script as the system starts it: nothing in memory, the device's storage as it was. */
function startScript() {
  // Without this, the next `requireActual` would return the worker with the `config` and
  // `isAppInFront` of the run before.
  jest.resetModules();
  // A sandbox loaded afresh would have empty storage, and its calls would not show up in this
  // file.
  jest.doMock('@/platform/sandbox', () => ({ sandbox }));
  const { printWorker, setWorkerHooks } = jest.requireActual<typeof import('./worker')>('./worker');
  const { events } = jest.requireActual<typeof import('@/platform/events')>('@/platform/events');
  setWorkerHooks(hooks);
  // The list still holds the registrations of earlier starts, the one in `beforeEach` included, so
  // only the last belongs to this start.
  const worker = sandbox.calls.findLast(({ name }) => name === 'push.setWorker')!.args[0] as PushWorker;
  return { printWorker, events, worker };
}

const spoken = () => sandbox.calls.filter(({ name }) => name === 'speech.speak').map(({ args }) => args[0]);

beforeEach(async () => {
  sandbox.reset();
  // With the state `active`, `handleMessage` would return before it prints.
  sandbox.set('appState.current', 'background');
  mockShown.length = 0;
  mockDevice.lastTap = null;
  jest.clearAllMocks();
  // Must come after `sandbox.reset()`, which empties the stored values. The modules of this start
  // are dropped by the next one, so the settings then have to come from storage.
  await startScript().printWorker.saveQrKotNativeConfig(CONFIG);
});

test('a closed app prints a guest order and alerts staff, with the settings of its last run', async () => {
  await startScript().worker.onMessage({ data: ORDER });
  expect(print).toHaveBeenCalledWith(ORDER);
  expect(mockShown).toMatchObject([
    { body: 'T5', hasSound: true, hasVibration: true, order: { orderId: 'o1' } },
  ]);
  expect(spoken()).toEqual(['New order, table 5']);
});

test('a busy device store costs no guest order', async () => {
  const { worker } = startScript();
  // The failure is used up by the first read, so the second try of `askTwice` finds the settings.
  sandbox.fail('storage.getItem', 'busy', 1);
  await worker.onMessage({ data: ORDER });
  expect(print).toHaveBeenCalledWith(ORDER);
  expect(mockShown).toHaveLength(1);
});

test('the access token is not kept', () => {
  const stored = sandbox.calls.filter(({ name }) => name === 'storage.setItem');
  // The one write is the save in `beforeEach`.
  expect(stored).toHaveLength(1);
  expect(JSON.stringify(stored)).not.toContain('secret-token');
});

// Each row gives changed settings, changed message fields and the expected counts. In the last row
// `muteUntil` is 1: above 0, so the time decides, and it lies in the past, so the order is spoken
// although `qrVoiceMuted` is true. In the row before, `muteUntil` is 0 and the flag decides.
test.each<[string, Partial<PrintWorkerConfig>, Record<string, string>, object]>([
  ['printing off', { enabled: false }, {}, { prints: 0, alerts: 0, voice: 0 }],
  ['another message', {}, { type: 'CHAT' }, { prints: 0, alerts: 0, voice: 0 }],
  ['a repeat', {}, { deliveryMode: 'retry' }, { prints: 1, alerts: 0, voice: 0 }],
  ['alerts suppressed', {}, { suppressUserAlert: 'TRUE' }, { prints: 1, alerts: 0, voice: 0 }],
  ['muted', { qrVoiceMuted: true }, {}, { prints: 1, alerts: 1, voice: 0 }],
  ['a mute that ran out', { qrVoiceMuted: true, muteUntil: 1 }, {}, { prints: 1, alerts: 1, voice: 1 }],
])('with %s', async (_, config, data, expected) => {
  const { printWorker, worker } = startScript();
  await printWorker.saveQrKotNativeConfig({ ...CONFIG, ...config });
  await worker.onMessage({ data: { ...ORDER, ...data } });
  expect({ prints: print.mock.calls.length, alerts: mockShown.length, voice: spoken().length }).toEqual(
    expected,
  );
});

test('an app in front prints and alerts by itself', async () => {
  const { printWorker, worker } = startScript();
  // The sandbox still says `background`, so it is this flag alone that stops the message.
  await printWorker.setAppForeground(true);
  await worker.onMessage({ data: ORDER });
  expect(print).not.toHaveBeenCalled();
});

test('staff are alerted also when the printer keeps failing', async () => {
  // The worker catches the rejection, which settles `printing`, so the alert follows without the
  // wait of four seconds.
  print.mockRejectedValueOnce(new Error('off'));
  const warn = jest.spyOn(console, 'warn').mockImplementation(() => {});
  await startScript().worker.onMessage({ data: ORDER });
  expect(mockShown).toHaveLength(1);
  expect(warn).toHaveBeenCalled();
  warn.mockRestore();
});

test('a tap that comes by every road is carried out once, also after a restart', async () => {
  const tap = { notificationId: 'n1', action: PRINT_NOW };
  // The fake `takeLastTap` doesn't clear the tap, so each later question finds it again and only
  // the claim under `n1:print_now` turns it down.
  mockDevice.lastTap = tap;
  const { worker, printWorker, events } = startScript();
  // Not awaited, so two deliveries of the same tap overlap here.
  mockDevice.tap(tap);
  await worker.onNotificationResponse(tap);
  expect(await printWorker.consumePendingQrNotificationAction()).toBeNull();
  expect(action.mock.calls).toEqual([[PRINT_NOW]]);
  // A new start has no claims in memory; null shows that the claim outlived the script.
  expect(await startScript().printWorker.consumePendingQrNotificationAction()).toBeNull();

  const heard = jest.fn();
  events.on('TavolQrNotificationAction', heard);
  // The new id makes a new key, `n2:print_now`. Somebody listens now, so the event carries the tap
  // and the hook stays at its one call.
  await worker.onNotificationResponse({ ...tap, notificationId: 'n2' });
  expect(heard.mock.calls).toEqual([[PRINT_NOW]]);
  expect(action).toHaveBeenCalledTimes(1);

  mockDevice.lastTap = { ...tap, notificationId: 'n3' };
  expect(await printWorker.consumePendingQrNotificationAction()).toEqual(PRINT_NOW);
});

test('a ticket from a notification is printed only when it has lines', async () => {
  const { printWorker } = startScript();
  const request = { orderId: '', printJobId: 'j1', reason: 'tap' };
  const success = async (kotPayload: string) =>
    (await printWorker.startNotificationKotPrint({ ...request, kotPayload })).success;
  // `x` is no JSON, `5` parses to a number without `lines`, and the last has a list with nothing
  // in it.
  expect(await Promise.all(['', 'x', '5', '{"lines":[]}'].map(success))).toEqual([
    false,
    false,
    false,
    false,
  ]);
  expect(print).not.toHaveBeenCalled();
  expect(await success(ORDER.kotPayload)).toBe(true);
});
