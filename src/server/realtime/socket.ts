import { io, type Socket } from 'socket.io-client';
import { getApiBaseURL } from '@/server/http/baseUrl';
import { AuthSessionManager } from '@/server/session/AuthSessionManager';
import { apiOriginFromApiBase } from '@/utils/mediaUrl';

const LONGEST_WAIT_MS = 60_000;

let socket: Socket | null = null;
/** The next answer to a refusal: at once for the first one, then less and less often, for a server may refuse for ever. */
let renewal: ReturnType<typeof setTimeout> | undefined;
let waitMs = 0;

/** The app's one realtime connection; made, and connecting, on first use. */
export function initializeSocket(): Socket {
  if (socket) return socket;
  const created = io(apiOriginFromApiBase(getApiBaseURL()), {
    transports: ['websocket', 'polling'],
    reconnectionDelay: 1000,
    reconnectionDelayMax: 5000,
    timeout: 20_000,
    // Asked at every attempt, so that each one carries the newest token.
    auth: (answer) => {
      const token = AuthSessionManager.getAccessToken();
      answer(token ? { token } : {});
    },
  });
  created.on('disconnect', (reason) => {
    // The library leaves only this case to us.
    if (reason === 'io server disconnect') created.connect();
  });
  created.on('connect', () => {
    waitMs = 0;
  });
  created.on('connect_error', (error) => {
    if (!/auth|token|unauthorized|jwt|401/i.test(error.message)) return;
    renewal ??= setTimeout(reconnectWithNewToken, waitMs);
    waitMs = Math.min(2 * waitMs + 1000, LONGEST_WAIT_MS);
  });
  socket = created;
  return created;
}

export const getSocket = initializeSocket;

async function reconnectWithNewToken(): Promise<void> {
  const { accessToken } = await AuthSessionManager.forceRefresh();
  renewal = undefined;
  // A client that the server refused doesn't try again by itself.
  if (accessToken && socket && !socket.active) socket.connect();
}

/** Lets the server see the newest token: a connected client connects anew, any other does so at its next attempt. */
export function refreshSocketAuth(): void {
  if (socket?.connected) socket.disconnect().connect();
}

/** The next use makes a new connection, to the server that is configured then. */
export function disconnectSocket(): void {
  socket?.disconnect();
  socket = null;
  clearTimeout(renewal);
  renewal = undefined;
  waitMs = 0;
}
