import { withTimeout } from '@/utils/withTimeout';
import { hasInternet, heardSoFar, noteSilence } from './internet';

/** How long staff wait for the server. After that the work goes on in the background. */
export const PATIENCE_MS = 4_000;
/** While it is out of reach. If it is back, most answers come in this time. */
const SHORT_MS = 500;

export const TOO_LATE = new Error('No answer yet');

/** Fails with `TOO_LATE` when the server takes longer; the work goes on all the same. */
export function withPatience<Result>(work: Promise<Result>, longestMs = PATIENCE_MS): Promise<Result> {
  const heardBefore = heardSoFar();
  return withTimeout(work, hasInternet() ? longestMs : SHORT_MS, () => {
    noteSilence(heardBefore);
    return TOO_LATE;
  });
}
