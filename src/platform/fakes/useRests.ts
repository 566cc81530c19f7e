/** Tests of what a screen does press its buttons at once. */
export const useRests = () => false;
