/** For the device's stores: one that is busy for a moment must neither sign anybody out nor open the app's lock. */
export const askTwice = <T>(ask: () => Promise<T>): Promise<T> => ask().catch(ask);
