import { withTimeout } from '@/utils/withTimeout';

/** How long staff wait for the server. After that the work goes on in the background. */
export const PATIENCE_MS = 4_000;

export const TOO_LATE = new Error('No answer yet');

/** Fails with `TOO_LATE` when the work takes longer; it goes on all the same. */
export const withPatience = <Result>(work: Promise<Result>): Promise<Result> =>
  withTimeout(work, PATIENCE_MS, () => TOO_LATE);
