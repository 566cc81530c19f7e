/*
 * Joins the session's separate modules into one object, through which the rest of the app starts,
 * reads, renews and ends a session. It keeps no tokens or state of its own, only a flag; getters
 * ask the modules at each call. Requests get at the session the other way round:
 * `markConsumersBound` hands these functions to the request gate and to the HTTP layer, which call
 * back when they need a token, a renewal or the session's end.
 */
import { attachSession } from '@/server/http/sessionStep';
import { getCachedUser, persistCachedUserJson } from './cachedUser';
import { abandonRefresh, ensureFreshAccessToken, forceRefresh, isRefreshInFlight, refresh } from './refresh';
import { isRefreshQueueActive } from './refreshQueue';
import { judgeRenewedToken, renewRefusedToken } from './refusedTokens';
import { authorizeRequest, BLOCKED_STATES, configureRequestGate } from './requestGate';
import { attemptSelfHeal, expireSession } from './selfHeal';
import { switchTenant, type TeardownOptions, teardownLocalSession } from './sessionEnd';
import { getGeneration } from './sessionIdentity';
import { getSnapshot, holdsSession } from './sessionSnapshot';
import { establishSession, hydrate, rotateTokens } from './sessionStart';
import { getState } from './sessionState';
import { resolveTenantBinding } from './tenantBinding';
import { getPersistedMemoryTokens } from './tokenStorage';
import { runWatchdogTick, startWatchdog } from './watchdog';
import { stopWatchdogTimer } from './watchdogTimer';

/**
 * Goes from false to true once and isn't reset here, not even by a logout.
 */
let consumersBound = false;

/**
 * Looked up at each call, so a caller gets the rotated token; a value kept across a refresh may be
 * out of date.
 */
const getAccessToken = () => getPersistedMemoryTokens().accessToken;
const getRefreshToken = () => getPersistedMemoryTokens().refreshToken;
const isAuthenticated = () => getSnapshot().isAuthenticated;

/** The single owner of the signed-in session: its tokens, its identity and its state. Everybody else only reads them. */
export const AuthSessionManager = {
  getState,
  getSnapshot,
  getAccessToken,
  getRefreshToken,
  /** Counts the changes of tokens; 0 without a session. */
  getGeneration,
  getSessionId: () => getSnapshot().sessionId,
  isAuthenticated,
  isReady: () => getSnapshot().isReady,
  // One sign is enough: the state, a refresh in flight or an active refresh queue. Checking the
  // state alone would miss the other two.
  isRefreshing: () => getState() === 'REFRESHING' || isRefreshInFlight() || isRefreshQueueActive(),
  // Both must hold: a state outside the blocked ones doesn't help without a session, nor a session
  // in a blocked state.
  canMakeAuthenticatedRequest: () => !BLOCKED_STATES.includes(getState()) && holdsSession(),
  hydrate,
  establishSession,
  rotateTokens,
  refresh: (options?: Parameters<typeof refresh>[0]) => refresh(options),
  ensureFreshAccessToken,
  forceRefresh,
  renewRefusedToken,
  judgeRenewedToken,
  /** Tries to save an ailing session; true when it goes on. */
  recover: attemptSelfHeal,
  expireSession,
  // Called with nothing, it asks for the server's logout too; `{ server: false }` turns that off.
  // A running refresh is abandoned before the teardown begins.
  logout({ server = true }: { server?: boolean } = {}) {
    abandonRefresh();
    return teardownLocalSession('logout', { serverLogout: server });
  },
  // Passes no options, so whether the server is told is left to the teardown's own default.
  logoutLocal(reason = 'logout_local') {
    abandonRefresh();
    return teardownLocalSession(reason);
  },
  switchTenant,
  // Goes straight to the teardown, without the `abandonRefresh` that both logouts call first.
  teardownLocalSession: (reason: string, options?: TeardownOptions) => teardownLocalSession(reason, options),
  startWatchdog,
  stopWatchdog: stopWatchdogTimer,
  runWatchdogTick,
  getCachedUser,
  persistUserJson: persistCachedUserJson,
  /** The app listens to the session from now on: requests may go out with its token. */
  markConsumersBound(): void {
    consumersBound = true;
    // The gate gets functions, not values, so that one setup outlasts token changes. The expected
    // tenant is likewise worked out anew whenever the gate asks.
    configureRequestGate({
      getState,
      getAccessToken,
      getExpectedTenantId: () => resolveTenantBinding().tenantKey,
      ensureFresh: ensureFreshAccessToken,
      forceRefresh,
    });
    // Handed over at run time; the HTTP layer gets the means to renew a refused token and to
    // expire the session along with the getters.
    attachSession({
      authorizeRequest,
      getAccessToken,
      getRefreshToken,
      isAuthenticated,
      ensureFreshAccessToken,
      forceRefresh,
      renewRefusedToken,
      judgeRenewedToken,
      expireSession,
    });
  },
  areConsumersBound: () => consumersBound,
};
