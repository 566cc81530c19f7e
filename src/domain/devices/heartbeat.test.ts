import { notePrinterAnswer } from '@/domain/printers/answers';
import { usePrinterPrefsStore } from '@/domain/printers/printerPrefsStore';
import { sandbox } from '@/platform/sandbox';
import { storage } from '@/platform/storage';
import { apiClient } from '@/server/http';
import {
  getLastHeartbeat,
  sendDeviceHeartbeat,
  startDeviceHeartbeat,
  stopDeviceHeartbeat,
} from './heartbeat';

let post: jest.SpyInstance;
const beats = () => post.mock.calls.map(([, beat]) => beat);
const kitchen = { id: 'kitchen', name: 'Kitchen', address: '192.168.1.50:9100' };

beforeEach(() => {
  jest.useFakeTimers();
  sandbox.reset();
  usePrinterPrefsStore.setState({ kitchenPrinter: kitchen });
  post = jest.spyOn(apiClient, 'post').mockResolvedValue({ data: {} });
});
afterEach(() => {
  stopDeviceHeartbeat();
  jest.restoreAllMocks();
  jest.useRealTimers();
});

test('an idle device sends one beat a minute, and none after the sign-out', async () => {
  startDeviceHeartbeat();
  startDeviceHeartbeat();
  await jest.advanceTimersByTimeAsync(5 * 60_000);
  expect(beats().map(({ reason }) => reason)).toEqual(['start', ...Array(5).fill('interval')]);
  sandbox.set('appState.current', 'background');
  sandbox.set('appState.current', 'active');
  await jest.advanceTimersByTimeAsync(0);
  expect(beats().at(-1).reason).toBe('app_active');
  stopDeviceHeartbeat();
  sandbox.set('appState.current', 'active');
  await jest.advanceTimersByTimeAsync(5 * 60_000);
  expect(beats()).toHaveLength(7);
});

test('a beat tells of the kitchen’s own printer, also when it is switched on later', async () => {
  await storage.setItem(
    'tavolex:fcm-diagnostics',
    '{"registrationStatus":"success","tokenPrefix":"abcdefgh"}',
  );
  sandbox.fail('printer.connect', 'No route to printer');
  notePrinterAnswer(kitchen.address, false);
  notePrinterAnswer('192.168.1.60:9100', true);
  await sendDeviceHeartbeat();
  expect(beats().at(-1)).toMatchObject({
    platform: 'android',
    fcmRegistered: true,
    fcmTokenPrefix: 'abcdefgh',
    printerConnected: false,
    kotAutoPrintEnabled: true,
  });
  sandbox.fail('printer.connect', null);
  await sendDeviceHeartbeat();
  expect(beats().at(-1).printerConnected).toBe(true);
});

test('a beat that fails is known, and waits for nobody', async () => {
  await sendDeviceHeartbeat();
  const { at } = getLastHeartbeat();
  await jest.advanceTimersByTimeAsync(1_000);
  post.mockRejectedValue(new Error('Network Error'));
  await sendDeviceHeartbeat();
  expect(getLastHeartbeat()).toEqual({ at, ok: false });
  expect(post.mock.lastCall?.[2]).toMatchObject({ __skipOfflineQueue: true });
});
