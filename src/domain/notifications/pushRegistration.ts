import { appInfo } from '@/platform/appInfo';
import { permissions } from '@/platform/permissions';
import { push } from '@/platform/push';
import { schedule } from '@/platform/schedule';
import { storage } from '@/platform/storage';
import { devLog, devWarn } from '@/platform/telemetry';
import { apiClient, describeError } from '@/server/http';
import { AuthSessionManager } from '@/server/session/AuthSessionManager';
import { getAuthCancelEpoch } from '@/server/session/cancelTokens';
import { parseJson } from '@/utils/parseJson';
import { pause } from '@/utils/pause';
import { isRecord } from '@/utils/serverValues';

const DIAGNOSTICS_KEY = 'tavolex:fcm-diagnostics';

/** How the last attempt to register this device for push messages went. */
export interface FcmDiagnostics {
  firebaseStatus?: 'initializing' | 'ready' | 'failed';
  registrationStatus: 'pending' | 'success' | 'failed' | 'blocked';
  tokenPrefix?: string;
  tokenLength?: number;
  /** When the server took the token. */
  lastSyncTime?: string;
  syncReason?: string;
  failureReason?: string;
  /** What the user answered, when it was no grant. */
  notificationPermission?: string;
  updatedAt: string;
}

const now = () => new Date().toISOString();

async function writeFcmDiagnostics(step: Omit<FcmDiagnostics, 'updatedAt'>): Promise<void> {
  await storage
    .setItem(DIAGNOSTICS_KEY, JSON.stringify({ ...step, updatedAt: now() }))
    .catch((error) => devWarn('The push diagnostics could not be stored', error));
}

/** Null before the first attempt, and when the record can't be read. */
export async function readFcmDiagnostics(): Promise<FcmDiagnostics | null> {
  const record = parseJson(await storage.getItem(DIAGNOSTICS_KEY).catch(() => null));
  return isRecord(record) ? (record as unknown as FcmDiagnostics) : null;
}

const describeToken = (token: string) => ({ tokenPrefix: token.slice(0, 8), tokenLength: token.length });

/** Signing out takes the token from the server, so each sign-in registers it anew. */
let registered: { token: string; signIn: number } | null = null;
let running: Promise<void> | null = null;
let isListening = false;

/**
 * Has the push service wake this device for its restaurant's orders. Call it whenever somebody signs in or the app comes
 * to the front; a call while one runs does nothing. Never rejects: the diagnostics tell how it went.
 */
export function registerDeviceFcmToken(syncReason = 'app_active'): Promise<void> {
  running ??= register(syncReason).finally(() => {
    running = null;
  });
  return running;
}

async function register(syncReason: string): Promise<void> {
  const signIn = getAuthCancelEpoch();
  try {
    await writeFcmDiagnostics({ firebaseStatus: 'initializing', registrationStatus: 'pending', syncReason });
    if (!push.available()) throw new Error('This build has no push service.');
    devLog('FIREBASE_INIT_START', push.identifiers);
    const answer = await askForNotifications();
    if (answer === 'granted') await registerToken(syncReason);
    else {
      await writeFcmDiagnostics({
        firebaseStatus: 'ready',
        registrationStatus: 'blocked',
        notificationPermission: answer,
      });
    }
  } catch (error) {
    await writeFcmDiagnostics({
      firebaseStatus: 'failed',
      registrationStatus: 'failed',
      failureReason: describeError(error),
      syncReason,
    });
  }
  // Somebody else has signed in while this ran, and his call did nothing: the device is registered for him now.
  if (signIn !== getAuthCancelEpoch() && AuthSessionManager.isAuthenticated()) await register(syncReason);
}

const RUNTIME_PERMISSION_LEVEL = 33;
/** The system's question waits until the user has seen the first screen. */
const QUESTION_DELAY_MS = 2_800;

async function askForNotifications(): Promise<string> {
  if (appInfo.apiLevel < RUNTIME_PERMISSION_LEVEL) return 'granted';
  if (!(await permissions.check('POST_NOTIFICATIONS'))) {
    await new Promise<void>((resolve) => schedule.afterInteractions(resolve));
    await pause(QUESTION_DELAY_MS);
  }
  return (await permissions.request(['POST_NOTIFICATIONS'])).POST_NOTIFICATIONS;
}

async function registerToken(syncReason: string): Promise<void> {
  followNewTokens();
  await push.requestPermission();
  const token = (await push.getToken()).trim();
  if (!token) {
    return writeFcmDiagnostics({
      firebaseStatus: 'ready',
      registrationStatus: 'failed',
      failureReason: 'empty_fcm_token',
    });
  }
  devLog('FCM_TOKEN_GENERATED', syncReason, describeToken(token));
  if (registered?.token !== token || registered.signIn !== getAuthCancelEpoch()) {
    return syncFcmToken(token, syncReason);
  }
  await writeFcmDiagnostics({
    firebaseStatus: 'ready',
    registrationStatus: 'success',
    ...describeToken(token),
    syncReason,
  });
}

async function syncFcmToken(token: string, syncReason: string): Promise<void> {
  const signIn = getAuthCancelEpoch();
  devLog('FCM_TOKEN_SYNC_STARTED', syncReason, describeToken(token));
  // Not kept for later: it could bind the device to a user who has left.
  await apiClient.post('/devices/register', { token, platform: 'android' }, { __skipOfflineQueue: true });
  registered = { token, signIn };
  const lastSyncTime = now();
  await writeFcmDiagnostics({
    registrationStatus: 'success',
    ...describeToken(token),
    lastSyncTime,
    syncReason,
  });
  devLog('FCM_TOKEN_SYNC_SUCCESS', syncReason, describeToken(token), lastSyncTime);
}

/** The service replaces tokens at times of its own. */
function followNewTokens(): void {
  if (isListening) return;
  isListening = true;
  push.onToken((replaced) => {
    const token = replaced.trim();
    // Whoever signs in next registers it.
    if (!token || !AuthSessionManager.isAuthenticated()) return;
    const syncReason = 'token_refresh';
    syncFcmToken(token, syncReason).catch((error) =>
      writeFcmDiagnostics({
        registrationStatus: 'failed',
        failureReason: describeError(error),
        syncReason,
      }),
    );
  });
}
