import { io, type Socket } from 'socket.io-client';
import { getApiBaseURL } from '@/server/http/baseUrl';
import { AuthSessionManager } from '@/server/session/AuthSessionManager';
import { apiOriginFromApiBase } from '@/utils/mediaUrl';

const LONGEST_WAIT_MS = 60_000;
/** A connection that has stood for so long was no fault of the server. */
const STEADY_MS = 60_000;

let socket: Socket | null = null;
/** The next answer to a refusal: at once for the first one, then less and less often, for a server may refuse for ever. */
let answer: ReturnType<typeof setTimeout> | undefined;
let waitMs = 0;
let steady: ReturnType<typeof setTimeout> | undefined;

/** The app's one realtime connection; made, and connecting, on first use. */
export function initializeSocket(): Socket {
  if (socket) return socket;
  const created = io(apiOriginFromApiBase(getApiBaseURL()), {
    transports: ['websocket', 'polling'],
    reconnectionDelay: 1000,
    reconnectionDelayMax: 5000,
    timeout: 20_000,
    // Asked at every attempt, so that each one carries the newest token.
    auth: (tell) => {
      const token = AuthSessionManager.getAccessToken();
      tell(token ? { token } : {});
    },
  });
  created.on('disconnect', (reason) => {
    clearTimeout(steady);
    // The library leaves only this case to us.
    if (reason === 'io server disconnect') answerLater(() => void created.connect());
  });
  created.on('connect', () => {
    clearTimeout(steady);
    steady = setTimeout(() => {
      waitMs = 0;
    }, STEADY_MS);
  });
  created.on('connect_error', (error) => {
    if (/auth|token|unauthorized|jwt|401/i.test(error.message)) answerLater(reconnectWithNewToken);
  });
  socket = created;
  return created;
}

export const getSocket = initializeSocket;

let untoldUntilMs = 0;

/** What happens until then, the server may tell this device never. */
export function noteUntold(untilMs = Date.now()): void {
  untoldUntilMs = Math.max(untoldUntilMs, untilMs);
}

/** Whether the server has told this device of all that has happened since then, as far as anybody can know. */
export const isToldSince = (ms: number): boolean => getSocket().connected && ms > untoldUntilMs;

function answerLater(act: () => unknown): void {
  answer ??= setTimeout(() => {
    answer = undefined;
    act();
  }, waitMs);
  waitMs = Math.min(2 * waitMs + 1000, LONGEST_WAIT_MS);
}

/** The token that was renewed for a refused connection: refused again, it tells that new ones don't help. */
let renewedToken: string | null = null;

async function reconnectWithNewToken(): Promise<void> {
  if (renewedToken !== null && renewedToken === AuthSessionManager.getAccessToken()) {
    AuthSessionManager.judgeRenewedToken(renewedToken, false);
  }
  const renewal = await AuthSessionManager.renewRefusedToken();
  if (renewal?.outcome === 'SUCCESS') renewedToken = renewal.accessToken;
  // A client that the server refused doesn't try again by itself.
  if (AuthSessionManager.getAccessToken() && socket && !socket.active) socket.connect();
}

/** For another user; the session's new tokens need no new connection, since an old one doesn't cut it. */
export function reconnectSocket(): void {
  if (socket?.connected) socket.disconnect().connect();
}

/** The next use makes a new connection, to the server that is configured then. */
export function disconnectSocket(): void {
  socket?.disconnect();
  socket = null;
  clearTimeout(answer);
  clearTimeout(steady);
  answer = undefined;
  waitMs = 0;
}
