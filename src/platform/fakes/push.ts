import { sandbox } from '../sandbox';
import type { Push, PushMessage } from '../types';

let backgroundHandler: ((message: PushMessage) => Promise<void>) | null = null;

/**
 * `sandbox.set('push.message', {data})` delivers a message to the app in front, `'push.backgroundMessage'` to the
 * handler for the background; a new value of `'push.getToken'` is a token that the service replaced.
 */
sandbox.watch<PushMessage>('push.backgroundMessage', (message) => void backgroundHandler?.(message));

export const push: Push = {
  available: () => sandbox.read('push.available', true),
  identifiers: { project: 'test-project', app: 'test-app', sender: 'test-sender' },
  async requestPermission() {
    sandbox.record('push.requestPermission');
    return sandbox.read('push.requestPermission', 'granted');
  },
  async getToken() {
    sandbox.record('push.getToken');
    return sandbox.read('push.getToken', 'test-token');
  },
  onToken: (listener) => sandbox.watch<string>('push.getToken', listener),
  onMessage: (listener) => sandbox.watch<PushMessage>('push.message', listener),
  setBackgroundMessageHandler(handler) {
    backgroundHandler = handler;
  },
  setWorker: (worker) => sandbox.record('push.setWorker', worker),
};
