/*
 * Runs the registration of this device's push token against a faked platform and a mocked server
 * call, and reads the outcome from the stored diagnostics. The module under test remembers the
 * last registered token and sign-in across tests, so each test brings a token of its own. Timers
 * are faked because asking for permission can wait for seconds.
 */
import { sandbox } from '@/platform/sandbox';
import { apiClient } from '@/server/http';
import { AuthSessionManager } from '@/server/session/AuthSessionManager';
import { cancelAllAuthBoundWork } from '@/server/session/cancelTokens';
import { type FcmDiagnostics, registerDeviceFcmToken } from './pushRegistration';

const diagnostics = (): FcmDiagnostics =>
  JSON.parse(sandbox.memory<string>('storage').get('tavolex:fcm-diagnostics') ?? 'null');

let post: jest.SpyInstance;
const sent = () => post.mock.calls.map(([path, body]) => [path, body.token]);

/** Each test is another device. */
let token: string;
/**
 * Not reset between tests: a repeated token could pass for one already registered, and nothing
 * would be posted.
 */
let devices = 0;

async function register(reason?: string): Promise<void> {
  const done = registerDeviceFcmToken(reason);
  // Outlasts the 2,800 ms pause before the permission question. Awaiting the promise first would
  // hang, as the faked clock would not move.
  await jest.advanceTimersByTimeAsync(5_000);
  await done;
}

beforeEach(() => {
  jest.useFakeTimers();
  sandbox.reset();
  devices += 1;
  token = `token-of-${devices}`;
  sandbox.set('push.getToken', token);
  post = jest.spyOn(apiClient, 'post').mockResolvedValue({ data: {} });
  jest.spyOn(AuthSessionManager, 'isAuthenticated').mockReturnValue(true);
});
afterEach(() => {
  jest.restoreAllMocks();
  jest.useRealTimers();
});

test('each sign-in registers the token, once', async () => {
  await register();
  // Same token and same sign-in, so this call records success without posting.
  await register();
  expect(sent()).toEqual([['/devices/register', token]]);
  expect(diagnostics()).toMatchObject({ registrationStatus: 'success', tokenPrefix: 'token-of' });
  // Starts a new sign-in epoch, after which the remembered registration no longer counts.
  cancelAllAuthBoundWork('logout');
  await register();
  expect(sent()).toHaveLength(2);
});

test('whoever signs in while the device is still being registered for somebody else is registered too', async () => {
  // The first post fails after the sign-in has changed. The running registration notices this at
  // its end and starts over, which makes the second post.
  post.mockImplementationOnce(async () => {
    cancelAllAuthBoundWork('logout');
    throw new Error('cancelled');
  });
  await register();
  expect(sent()).toHaveLength(2);
  expect(diagnostics().registrationStatus).toBe('success');
});

test('a token that the service replaces is registered at once', async () => {
  await register();
  sandbox.set('push.getToken', 'replaced');
  // Time for the token listener, attached while registering, to post the new token and store its
  // diagnostics.
  await jest.advanceTimersByTimeAsync(10);
  expect(sent()).toEqual([
    ['/devices/register', token],
    ['/devices/register', 'replaced'],
  ]);
  expect(diagnostics().syncReason).toBe('token_refresh');
});

test.each<[string, () => void, Partial<FcmDiagnostics>]>([
  [
    'without the user’s permission',
    () => sandbox.set('permissions.POST_NOTIFICATIONS', 'never_ask_again'),
    { registrationStatus: 'blocked', notificationPermission: 'never_ask_again' },
  ],
  ['without a token', () => sandbox.set('push.getToken', ' '), { failureReason: 'empty_fcm_token' }],
  [
    'without a push service',
    () => sandbox.set('push.available', false),
    { registrationStatus: 'failed', firebaseStatus: 'failed' },
  ],
  [
    'when the server refuses',
    () => post.mockRejectedValueOnce(new Error('No such device')),
    { registrationStatus: 'failed', failureReason: 'No such device' },
  ],
])('%s the diagnostics say so, and the next call tries again', async (_name, arrange, expected) => {
  arrange();
  await register('app_active');
  expect(diagnostics()).toMatchObject(expected);
  // Undoes what the row arranged, and the token with it, so that has to be set again.
  sandbox.reset();
  sandbox.set('push.getToken', token);
  await register();
  expect(diagnostics().registrationStatus).toBe('success');
});
