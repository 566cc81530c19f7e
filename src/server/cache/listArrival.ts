import { withTimeout } from '@/utils/withTimeout';

/** A list that takes longer may be lost. */
const SLOW_MS = 6_000;

/** For who asks for one list at a time: resolves when it has come, has failed or takes long. */
export const listArrival = (list: Promise<unknown>): Promise<unknown> =>
  withTimeout(list, SLOW_MS, () => new Error('Slow')).catch(() => undefined);
