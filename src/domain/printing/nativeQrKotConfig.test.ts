import { useNotificationPreferencesStore as preferences } from '@/domain/notifications/notificationPreferencesStore';
import { usePrinterPrefsStore as printers } from '@/domain/printers/printerPrefsStore';
import type { QrKotNativeConfig } from '@/domain/printers/types';
import { usePosSettingsStore as settings } from '@/domain/settings/posSettingsStore';
import { sandbox } from '@/platform/sandbox';
import { AuthSessionManager } from '@/server/session/AuthSessionManager';
import { followWorkerSettings, syncNativeQrKotConfig } from './nativeQrKotConfig';

const sent = () =>
  sandbox.calls
    .filter(({ name }) => name === 'printer.saveQrKotNativeConfig')
    .map(({ args }) => args[0] as QrKotNativeConfig);

const settle = () => new Promise((resolve) => setTimeout(resolve));
const oven = { id: 'oven', address: 'tcp://oven', name: 'Oven' };

beforeEach(() => {
  sandbox.reset();
  jest.spyOn(AuthSessionManager, 'isReady').mockReturnValue(true);
  jest.spyOn(AuthSessionManager, 'isAuthenticated').mockReturnValue(true);
  jest.spyOn(AuthSessionManager, 'getAccessToken').mockReturnValue('token');
  jest.spyOn(AuthSessionManager, 'getSessionId').mockReturnValue('session');
  jest.spyOn(AuthSessionManager, 'getGeneration').mockReturnValue(3);
});
afterEach(() => jest.restoreAllMocks());

test('the worker learns who is signed in, and forgets it with the session', async () => {
  sandbox.fail('storage.getItem', 'no device id');
  await syncNativeQrKotConfig();
  jest.spyOn(AuthSessionManager, 'isAuthenticated').mockReturnValue(false);
  await syncNativeQrKotConfig();
  const signedIn = { accessToken: 'token', sessionId: 'session', sessionGeneration: 3, enabled: true };
  const signedOut = { accessToken: '', sessionId: '', sessionGeneration: 0, enabled: false };
  const rest = { apiBaseUrl: expect.any(String), printerAddress: '', paperWidth: 42, muteUntil: 0 };
  expect(sent()).toEqual([
    expect.objectContaining({ ...rest, ...signedIn }),
    expect.objectContaining({ ...rest, ...signedOut }),
  ]);

  sandbox.set('printer.missing', ['printBill']);
  await syncNativeQrKotConfig();
  expect(sent()).toHaveLength(2);
});

test('nothing is sent while nobody knows whether somebody is signed in', async () => {
  const isReady = jest.spyOn(AuthSessionManager, 'isReady').mockReturnValue(false);
  await syncNativeQrKotConfig();
  isReady.mockReturnValue(true);
  jest.spyOn(AuthSessionManager, 'getState').mockReturnValue('FAILED');
  await syncNativeQrKotConfig();
  expect(sent()).toEqual([]);
});

test('every setting that concerns the worker reaches it, and no other', async () => {
  followWorkerSettings();
  const steps: [() => void, Partial<QrKotNativeConfig>][] = [
    [() => printers.getState().setKitchenPrinter(oven), { printerAddress: 'tcp://oven' }],
    [() => settings.getState().setKotEnabled(false), { enabled: false }],
    [() => settings.getState().setPaperSize('58mm'), { paperWidth: 32 }],
    [() => preferences.getState().setMode('silent'), { qrVoiceMuted: true, qrVoiceAnnouncements: false }],
    [() => preferences.getState().setVibrations(false), { vibrationsEnabled: false }],
  ];
  for (const [index, [change, expected]] of steps.entries()) {
    change();
    await settle();
    expect(sent()).toHaveLength(index + 1);
    expect(sent().at(-1)).toMatchObject(expected);
  }
  settings.getState().setPrintOnSave(true);
  printers.getState().setBillingPrinter(oven);
  await settle();
  expect(sent()).toHaveLength(steps.length);
});

test('a timed mute that runs out doesn’t end a silence without end', async () => {
  const { setMode, muteForMinutes, muteUntilManual, unmuteAll } = preferences.getState();
  const hasEnd = async () => {
    await syncNativeQrKotConfig();
    return sent().at(-1)!.muteUntil > 0;
  };
  setMode('important');
  muteForMinutes(10);
  expect(await hasEnd()).toBe(true);
  setMode('silent');
  expect(await hasEnd()).toBe(false);
  setMode('important');
  muteUntilManual();
  muteForMinutes(10);
  expect(await hasEnd()).toBe(false);
  unmuteAll();
});
