import { io, type Socket } from 'socket.io-client';
import { appInfo } from './appInfo';
import { pushIdentifiers } from './packedSettings';
import { deliverMessage, recipients } from './pushDelivery';
import { sandbox } from './sandbox';
import type { Push, PushMessage } from './types';

const TOKEN_KEY = 'push-token';

let socket: Socket | null = null;

/** The sandbox back-end plays the push service: it keeps messages until the browser with that token is there. */
function listen(token: string) {
  if (socket) return;
  // Without a connection of its own it would share the app's live line, and end it.
  const service = io(`${new URL(appInfo.apiUrl).origin}/sandbox-push`, { forceNew: true });
  service.on('connect', () => service.emit('listen', token));
  service.on('message', ({ data }: PushMessage) => void deliverMessage({ data }));
  socket = service;
}

/** A device gets its messages from the moment it starts, not only once the app asks for the token again. */
export function resumePush() {
  const token = localStorage.getItem(TOKEN_KEY);
  if (token) listen(token);
}

export const push: Push = {
  available: () => sandbox.read('push.available', true),
  ...recipients,
  identifiers: pushIdentifiers,
  async requestPermission() {
    sandbox.record('push.requestPermission');
    return sandbox.read('push.requestPermission', 'granted');
  },
  async getToken() {
    sandbox.record('push.getToken');
    const token = localStorage.getItem(TOKEN_KEY) ?? `web-${crypto.randomUUID()}`;
    localStorage.setItem(TOKEN_KEY, token);
    listen(token);
    return sandbox.read('push.getToken', token);
  },
  onToken: (listener) => sandbox.watch<string>('push.getToken', listener),
};
