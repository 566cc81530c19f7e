/** Tests of what a screen does press buttons without waiting. */
export const useRests = () => false;
