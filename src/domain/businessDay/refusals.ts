/** Sends staff to the owner portal, for no screen of the app opens a day that was closed. */
export const DAY_CLOSED = 'Business day is closed. Open a shift from the owner portal, then return.';

/** The server took nothing because no business day was open: the same may go through once one is. */
export const isAboutBusinessDay = (reason: string): boolean => /business day|day is not open/i.test(reason);
