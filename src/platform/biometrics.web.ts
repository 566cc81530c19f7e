import { sandbox } from './sandbox';
import type { BiometricKind, Biometrics } from './types';

/** A device without a sensor, until `sandbox.set('biometrics.hasHardware', true)` and its sisters say otherwise. */
export const biometrics: Biometrics = {
  hasHardware: async () => sandbox.read('biometrics.hasHardware', false),
  isEnrolled: async () => sandbox.read('biometrics.isEnrolled', false),
  kinds: async () => sandbox.read<BiometricKind[]>('biometrics.kinds', []),
  async prompt(options) {
    sandbox.record('biometrics.prompt', options);
    return sandbox.read('biometrics.prompt', true);
  },
};
