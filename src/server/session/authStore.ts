import type { AxiosResponse } from 'axios';
import { create } from 'zustand';
import { withMeant } from '@/server/cache/overlay';
import { configureApiBaseURL, getDefaultApiBaseUrl, isMultitenantModeEnabled } from '@/server/http/baseUrl';
import {
  getErrorMessage,
  getHttpStatus,
  getServerMessage,
  isNetworkError,
  isRefusal,
} from '@/server/http/errors';
import { getIsOnlineCached } from '@/server/offline/network';
import { readWithWrites } from '@/server/offline/writesDuringRead';
import { msSince } from '@/utils/msSince';
import { isRecord, readText } from '@/utils/serverValues';
import { withTimeout } from '@/utils/withTimeout';
import { AuthSessionManager } from './AuthSessionManager';
import { authAPI } from './api';
import { onAuthEvent } from './authEvents';
import { clearCachedUser, getCachedUser, setCachedUserJson } from './cachedUser';
import { normalizeAuthUser } from './normalizeAuthUser';
import { type Registration, registerPayloadToRequestBody } from './registration';
import { logAuthEvent } from './sessionTelemetry';
import { mirrorSession } from './sessionTokens';
import { establishFromLoginResponse, keepRestaurantSettings, readSignInReply, readUserReply } from './signIn';
import { fetchAndStoreTenantConfig, getStoredTenantConfig } from './tenantConfig';
import type { AuthUser } from './user';

/** The key under which the signed-in user's own changes are laid over the record while the server may not have them. */
export const SIGNED_IN = ['signed-in'];

/** What signing in with Apple gives. */
interface AppleCredential {
  identityToken: string;
  authorizationCode?: string | null;
  appleUserId: string;
  email?: string | null;
  fullName?: unknown;
  nonce: string;
}

type RegisterResult = { ok: true; message?: string } | { ok: false };

interface AuthState {
  user: AuthUser | null;
  /** A copy for readers of the store; the session's manager owns the token. */
  token: string | null;
  isAuthenticated: boolean;
  /** The stored session has not been looked at yet. */
  isCheckingAuth: boolean;
  /** A sign-in or sign-up is under way. */
  loading: boolean;
  /** The last session ended without the user having signed out. */
  hasExpired: boolean;
  /** Why the last sign-in or sign-up failed. */
  error: string | null;

  setAccessToken(token: string): void;
  /** Keeps the record on the device too; null removes it. */
  setUser(user: AuthUser | null): void;
  /**
   * Reads the user, with rights and restaurant, from the server anew; with `maxAgeMs` only what is older, and nobody waits
   * long for it. Never fails.
   */
  refreshUser(options?: { maxAgeMs?: number }): Promise<void>;
  login(email: string, password: string, options?: { restaurantCode?: string }): Promise<boolean>;
  loginWithApple(credential: AppleCredential): Promise<boolean>;
  /** Under one `key` the server makes one restaurant, however often it is asked. */
  register(input: Registration, key?: string): Promise<RegisterResult>;
  /** Restores the stored session without waiting for the server. */
  checkAuth(): Promise<void>;
  logout(): Promise<void>;
  logoutLocal(): Promise<void>;
}

const SIGNED_OUT = {
  user: null,
  token: null,
  isAuthenticated: false,
  isCheckingAuth: false,
  loading: false,
  error: null,
};

const USER_REFRESH_TIMEOUT_MS = 5000;

const SAVE_FAILED = 'Could not save login session. Please try again.';
const MAY_BE_REGISTERED = 'Your account may be waiting for approval already.';
const UNREACHABLE =
  'Cannot reach TavolEX servers. Check internet — on an Android emulator, check its network settings or use a real device.';

export const useAuthStore = create<AuthState>()((set) => ({
  ...SIGNED_OUT,
  hasExpired: false,
  isCheckingAuth: true,

  // A sign-in announces token and user together: with a token alone, a cook would see the till for a moment.
  setAccessToken: (token) =>
    set(({ loading, isAuthenticated }) => ({ token, isAuthenticated: isAuthenticated || !loading })),

  setUser(record) {
    const user = record && normalizeAuthUser(record);
    if (user) setCachedUserJson(JSON.stringify(user));
    else clearCachedUser();
    set({ user });
  },

  async refreshUser({ maxAgeMs } = {}) {
    if (maxAgeMs === undefined) await loadUser(() => authAPI.getMe());
    else if (AuthSessionManager.isAuthenticated() && msSince(toldAtMs) > maxAgeMs) await renewUser();
  },

  login: (email, password, options = {}) =>
    signIn({
      prepare: () => chooseServer(options.restaurantCode),
      send: () => authAPI.login(email, password),
      reason: 'password_login',
      noToken: ['Invalid login response', 'missing_token'],
      notSaved: 'persist_failed',
      describe: (error) => describeFailure(error, 'Login failed'),
    }),

  loginWithApple: ({ identityToken, authorizationCode, appleUserId, email, fullName, nonce }) =>
    signIn({
      prepare: chooseKnownServer,
      send: () =>
        authAPI.appleVerify({
          identityToken,
          authorizationCode: authorizationCode ?? null,
          appleUserId,
          email: email ?? null,
          fullName: fullName ?? null,
          nonce,
        }),
      reason: 'apple_login',
      noToken: ['Apple sign in failed. Please try another method.', 'apple_missing_token'],
      notSaved: 'apple_persist_failed',
      describe: (error) => describeFailure(error, 'Apple sign in failed'),
    }),

  async register(input, key) {
    if (isMultitenantModeEnabled()) {
      const error =
        'New accounts are not created here. Use your restaurant code and sign in, or register from the owner web portal.';
      set({ loading: false, error });
      return { ok: false };
    }
    set({ loading: true, error: null });
    let isSent = false;
    try {
      configureApiBaseURL(getDefaultApiBaseUrl());
      const body = await registerPayloadToRequestBody(input);
      isSent = getIsOnlineCached();
      const { data } = await authAPI.register(body, key);
      const message = readText(data?.message) || undefined;
      const isRegistered = data?.success === true;
      set({ loading: false, error: isRegistered ? null : (message ?? 'Registration failed') });
      return isRegistered ? { ok: true, message } : { ok: false };
    } catch (error) {
      const text = describeFailure(error, 'Registration failed');
      const isUnsure = isSent && !isRefusal(error);
      set({ loading: false, error: isUnsure ? `${text} ${MAY_BE_REGISTERED}` : text });
      return { ok: false };
    }
  },

  async checkAuth() {
    set({ isCheckingAuth: true });
    await returnToHomeServer();
    const { state, accessToken: token, isAuthenticated } = await AuthSessionManager.hydrate();
    // In any other state the stored session only couldn't be read this time, and may be there at the next start.
    if (state === 'LOGGED_OUT') clearCachedUser();
    if (!isAuthenticated) {
      set({ user: null, token: null, isAuthenticated, isCheckingAuth: false });
      return;
    }
    // Session and user are set in one step: without its user, a cook's session would show the till.
    const cached = getCachedUser();
    set({ user: cached && normalizeAuthUser(cached), token, isAuthenticated, isCheckingAuth: false });
    void refreshStoredUser();
  },

  async logout() {
    await AuthSessionManager.logout({ server: true });
    await returnToHomeServer();
  },

  async logoutLocal() {
    await AuthSessionManager.logoutLocal('logout_local');
    await returnToHomeServer();
  },
}));

mirrorSession({
  setAccessToken: (token) => useAuthStore.getState().setAccessToken(token),
  clear: () => useAuthStore.setState(SIGNED_OUT),
});

onAuthEvent('SESSION_EXPIRED', () => useAuthStore.setState({ hasExpired: true }));

/**
 * Runs while the first screens already show the user as the device knows him. On a line that is too slow it is tried again
 * when the next new token comes: yesterday's rights and taxes must not last all day.
 */
async function refreshStoredUser(): Promise<void> {
  const { outcome, sessionDead } = await AuthSessionManager.ensureFreshAccessToken();
  if (sessionDead) return;
  if (outcome === 'SUCCESS' && (await renewUser())) return;
  const stop = onAuthEvent('TOKEN_ROTATED', () => {
    stop();
    void refreshStoredUser();
  });
}

/** When the server was last asked for what the device knows of the user. */
let toldAtMs = 0;
/** Requests are numbered: of two replies, the one to the later request counts, whichever comes first. */
let lastAsked = 0;
let lastTold = 0;
let renewing: Promise<boolean> | null = null;

/** One request for everybody who wants it now. False when it has failed. */
function renewUser(): Promise<boolean> {
  const tooLate = () => new Error('The user came too late');
  const ask = () =>
    withTimeout(authAPI.getMe({ __skipSessionLogout: true }), USER_REFRESH_TIMEOUT_MS, tooLate);
  renewing ??= loadUser(ask).finally(() => {
    renewing = null;
  });
  return renewing;
}

/**
 * Takes the user from a reply of the server; a reply that fails, or outlives its session, changes nothing. False when it
 * has failed.
 */
async function loadUser(ask: () => Promise<AxiosResponse>): Promise<boolean> {
  const sessionId = AuthSessionManager.getSessionId();
  const askedAtMs = Date.now();
  lastAsked += 1;
  const question = lastAsked;
  const told = await readWithWrites('/restaurant', ask).catch(() => null);
  const user = told && readUserReply(told.reply.data);
  if (!sessionId || AuthSessionManager.getSessionId() !== sessionId) return true;
  if (!user) return false;
  if (question < lastTold) return true;
  lastTold = question;
  toldAtMs = askedAtMs;
  const { user: previous, setUser } = useAuthStore.getState();
  const settings = told.writes.map((write) => write.settings);
  const { settings: _, ...members } = Object.assign({}, ...told.writes);
  const record = isRecord(user.restaurant) ? { ...user.restaurant, ...members } : user.restaurant;
  const own = { ...withMeant(SIGNED_IN, user), restaurant: withMeant(['restaurant'], record) };
  const next = keepRestaurantSettings(own, previous, Object.assign({}, ...settings));
  // Screens redraw for every new object, so an equal record isn't set again.
  if (JSON.stringify(next) !== JSON.stringify(previous)) setUser(next);
  return true;
}

interface SignIn {
  /** Chooses the server; rejects with a sentence for the user. */
  prepare: () => Promise<void>;
  send: () => Promise<AxiosResponse>;
  reason: string;
  noToken: [text: string, reported: string];
  notSaved: string;
  describe: (error: unknown) => string;
}

async function signIn({ prepare, send, reason, noToken, notSaved, describe }: SignIn): Promise<boolean> {
  const fail = (error: string, reported?: string) => {
    if (reported) logAuthEvent('LOGIN_FAILED', { reason: reported });
    useAuthStore.setState({ loading: false, error });
    return false;
  };

  useAuthStore.setState({ loading: true, error: null });
  try {
    await prepare();
    const reply = readSignInReply((await send()).data);
    if (!reply.accessToken) return fail(...noToken);
    try {
      await establishFromLoginResponse(reply, reason);
    } catch {
      return fail(SAVE_FAILED, notSaved);
    }
    const { accessToken: token, user } = reply;
    useAuthStore.setState({
      user,
      token,
      isAuthenticated: true,
      hasExpired: false,
      loading: false,
      error: null,
    });
    return true;
  } catch (error) {
    return fail(describe(error));
  }
}

function describeFailure(error: unknown, fallback: string): string {
  if (isNetworkError(error)) return UNREACHABLE;
  // When the server has replied, the error's own message only names the status code.
  const ownMessage = getHttpStatus(error) === null ? getErrorMessage(error) : '';
  return getServerMessage(error) || ownMessage || fallback;
}

async function chooseServer(restaurantCode?: string): Promise<void> {
  if (!isMultitenantModeEnabled()) return configureApiBaseURL(getDefaultApiBaseUrl());
  const code = readText(restaurantCode).toUpperCase();
  if (!code) throw new Error('Restaurant code is required');
  const stored = await getStoredTenantConfig();
  const isKnown = stored?.restaurantCode === code && stored.apiBaseUrl;
  configureApiBaseURL((isKnown ? stored : await fetchAndStoreTenantConfig(code)).apiBaseUrl);
}

async function chooseKnownServer(): Promise<void> {
  if (!isMultitenantModeEnabled()) return configureApiBaseURL(getDefaultApiBaseUrl());
  const stored = await getStoredTenantConfig();
  if (!stored?.apiBaseUrl) {
    throw new Error('Enter your restaurant code and sign in once before using Apple sign in.');
  }
  configureApiBaseURL(stored.apiBaseUrl);
}

/** The server that this device belongs to while nobody says otherwise. */
async function returnToHomeServer(): Promise<void> {
  const stored = isMultitenantModeEnabled() ? await getStoredTenantConfig() : null;
  configureApiBaseURL(isMultitenantModeEnabled() ? stored?.apiBaseUrl : getDefaultApiBaseUrl());
}
