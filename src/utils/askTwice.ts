/** A device's store that is busy for a moment must neither sign anybody out, open the app's lock nor cost an order. */
export const askTwice = <T>(ask: () => Promise<T>): Promise<T> => ask().catch(ask);
