import type { AppleSignIn } from './types';

/** Belongs to a build for Apple's devices, which this app doesn't have. */
export const appleSignIn: AppleSignIn = {
  available: async () => false,
  request: async () => {
    throw new Error('Sign in with Apple is not part of this build');
  },
};
