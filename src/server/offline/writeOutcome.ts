import { isOfflineQueuedError } from '@/server/http/errors';

/**
 * What became of a write. `queued`: it is kept on the device and will be sent. That is never shown as a failure, never
 * rolled back and never offered again. `cause`: what went wrong, where it had been sent.
 */
export type WriteOutcome<T> =
  | { outcome: 'saved'; value: T }
  | { outcome: 'queued'; cause?: unknown }
  | { outcome: 'failed'; error: unknown };

export async function writeOutcome<T>(write: Promise<T>): Promise<WriteOutcome<T>> {
  try {
    return { outcome: 'saved', value: await write };
  } catch (error) {
    return isOfflineQueuedError(error)
      ? { outcome: 'queued', cause: error.original }
      : { outcome: 'failed', error };
  }
}
