import { isCancelled, isNetworkError } from './errors';

const SHORT_TRIES = 2;
const SHORT_MS = 8_000;
const USUAL_MS = 30_000;

/**
 * For a small request on which a kitchen ticket waits: a lost one would hold it up for half a minute. `ask` takes how long to
 * wait for the answer. What it sends may reach the server several times. Where staff wait, too, see `withPatience`.
 */
export async function askAgainIfLost<Reply>(ask: (timeout: number) => Promise<Reply>): Promise<Reply> {
  for (let tries = 0; tries < SHORT_TRIES; tries += 1) {
    try {
      return await ask(SHORT_MS);
    } catch (error) {
      if (!isNetworkError(error) || isCancelled(error)) throw error;
    }
  }
  return ask(USUAL_MS);
}
