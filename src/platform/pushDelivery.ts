import { appState } from './appState';
import type { PushMessage, PushWorker } from './types';

const listeners = new Set<(message: PushMessage) => void>();
let backgroundHandler: ((message: PushMessage) => Promise<void>) | null = null;
let worker: PushWorker | null = null;

/** One recipient that fails must not cost the others their message. */
async function attempt(work: () => unknown) {
  try {
    await work();
  } catch (error) {
    console.warn('A push message was not handled', error);
  }
}

/** Hands a message to those who wait for it. Settles when the work that the app must stay awake for is done. */
export async function deliverMessage(message: PushMessage): Promise<void> {
  if (appState.current() === 'active') {
    for (const listener of [...listeners]) void attempt(() => listener(message));
    return;
  }
  await attempt(() => worker?.onMessage(message));
  await attempt(() => backgroundHandler?.(message));
}

export const deliverNotificationResponse = (response: unknown): Promise<void> =>
  attempt(() => worker?.onNotificationResponse(response));

export const recipients = {
  onMessage(listener: (message: PushMessage) => void) {
    listeners.add(listener);
    return () => void listeners.delete(listener);
  },
  setBackgroundMessageHandler(handler: (message: PushMessage) => Promise<void>) {
    backgroundHandler = handler;
  },
  setWorker(next: PushWorker) {
    worker = next;
  },
};
