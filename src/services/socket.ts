import { io, type Socket } from 'socket.io-client';
import { AuthSessionManager } from '@/auth/AuthSessionManager';
import { getApiBaseURL } from '@/services/apiClient/baseUrl';
import { apiOriginFromApiBase } from '@/utils/mediaUrl';

const FIRST_RETRY_MS = 1000;

let socket: Socket | null = null;

/** The app's one realtime connection; made, and connecting, on first use. */
export function initializeSocket(): Socket {
  if (socket) return socket;
  const created = io(apiOriginFromApiBase(getApiBaseURL()), {
    transports: ['websocket', 'polling'],
    reconnectionDelay: FIRST_RETRY_MS,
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
  created.on('connect_error', (error) => {
    if (/auth|token|unauthorized|jwt|401/i.test(error.message)) void reconnectWithNewToken(created);
  });
  socket = created;
  return created;
}

export const getSocket = initializeSocket;

async function reconnectWithNewToken(refused: Socket): Promise<void> {
  const { accessToken } = await AuthSessionManager.forceRefresh();
  if (!accessToken) return;
  refreshSocketAuth();
  // A client that the server refused doesn't try again by itself. Not at once: it may be refused for ever.
  setTimeout(() => {
    if (refused === socket && !refused.active) refused.connect();
  }, FIRST_RETRY_MS);
}

/** Lets the server see the newest token: a connected client connects anew, any other does so at its next attempt. */
export function refreshSocketAuth(): void {
  if (socket?.connected) socket.disconnect().connect();
}

/** The next use makes a new connection, to the server that is configured then. */
export function disconnectSocket(): void {
  socket?.disconnect();
  socket = null;
}
