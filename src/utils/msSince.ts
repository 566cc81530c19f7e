/**
 * How long ago something was, by the device's own clock. If that was set back since, the moment lies ahead and counts as far
 * away all the same: else whatever waits for it to pass would wait until the old time comes again.
 */
export const msSince = (atMs: number): number => Math.abs(Date.now() - atMs);
