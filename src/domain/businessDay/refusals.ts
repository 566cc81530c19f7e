/** The server took nothing because no business day was open: the same may go through once one is. */
export const isAboutBusinessDay = (reason: string): boolean => /business day|day is not open/i.test(reason);
