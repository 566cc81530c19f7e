import type { PhoneAuth } from './types';

/**
 * No screen opens the road of phone verification in the app, so no build carries its libraries. With every diagnostic
 * missing, a send is refused before it comes here.
 */
export const phoneAuth: PhoneAuth = {
  diagnostics: {},
  signInWithPhone: async () => {
    throw new Error('Phone verification is not part of this build');
  },
  setTestingSwitches: () => {},
};
