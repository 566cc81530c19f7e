import { io, type Socket } from 'socket.io-client';
import { getApiBaseURL } from '@/server/http/baseUrl';
import { noteAnswer, noteLine } from '@/server/offline/internet';
import { AuthSessionManager } from '@/server/session/AuthSessionManager';
import { apiOriginFromApiBase } from '@/utils/mediaUrl';

const LONGEST_WAIT_MS = 60_000;
/** After a connection has lasted this long, its end doesn't count as a refusal by the server. */
const STEADY_MS = 60_000;

let socket: Socket | null = null;
/**
 * When to connect again after a refusal: at once after the first one, then at growing intervals, since a server may refuse
 * for ever.
 */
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
    // Called at every attempt, so that each one carries the newest token.
    auth: (tell) => {
      const token = AuthSessionManager.getAccessToken();
      tell(token ? { token } : {});
    },
  });
  created.on('disconnect', (reason) => {
    clearTimeout(steady);
    noteLine(/^io /.test(reason) ? 'ended' : 'broken');
    // After any other reason the library connects again by itself.
    if (reason === 'io server disconnect') answerLater(() => void created.connect());
  });
  created.on('connect', () => {
    clearTimeout(steady);
    noteLine('up');
    steady = setTimeout(() => {
      waitMs = 0;
    }, STEADY_MS);
  });
  created.on('connect_error', (error) => {
    // After a refusal, which only the server can send, the library doesn't try again.
    if (created.active) noteLine('broken');
    else noteAnswer();
    if (/auth|token|unauthorized|jwt|401/i.test(error.message)) answerLater(reconnectWithNewToken);
  });
  socket = created;
  return created;
}

export const getSocket = initializeSocket;

let untoldUntilMs = 0;

/** The server may never tell this device what happens until then: lists that rely on events have to be read anew. */
export function noteUntold(untilMs = Date.now()): void {
  untoldUntilMs = Math.max(untoldUntilMs, untilMs);
}

/** Whether the device has heard of everything that has happened since then, as far as anybody can know. */
export const isToldSince = (ms: number): boolean => getSocket().connected && ms > untoldUntilMs;

function answerLater(act: () => unknown): void {
  answer ??= setTimeout(() => {
    answer = undefined;
    act();
  }, waitMs);
  waitMs = Math.min(2 * waitMs + 1000, LONGEST_WAIT_MS);
}

/** The token that was renewed after a refusal. If it is refused too, new tokens don't help. */
let renewedToken: string | null = null;

async function reconnectWithNewToken(): Promise<void> {
  if (renewedToken !== null && renewedToken === AuthSessionManager.getAccessToken()) {
    AuthSessionManager.judgeRenewedToken(renewedToken, false);
  }
  const renewal = await AuthSessionManager.renewRefusedToken();
  if (renewal?.outcome === 'SUCCESS') renewedToken = renewal.accessToken;
  // After a refusal the library doesn't try again by itself.
  if (AuthSessionManager.getAccessToken() && socket && !socket.active) socket.connect();
}

/**
 * Needed when another user signs in. New tokens of the same session need it not: the server keeps connections whose token
 * has expired.
 */
export function reconnectSocket(): void {
  if (socket?.connected) socket.disconnect().connect();
}

/** The next use makes a new connection, to the server that is set by then. */
export function disconnectSocket(): void {
  socket?.disconnect();
  socket = null;
  clearTimeout(answer);
  clearTimeout(steady);
  answer = undefined;
  waitMs = 0;
}
