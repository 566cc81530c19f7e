/** Tests of what a window does press its buttons at once. */
export const useTakesPresses = (isOpen: boolean): boolean => isOpen;
