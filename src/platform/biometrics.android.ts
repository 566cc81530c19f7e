/*
 * Tells what the device can recognise a user by, and asks the user to confirm. A rejected library
 * call becomes a plain no or an empty list, so callers can't tell a failure from a missing sensor.
 */
import * as Device from 'expo-local-authentication';
import type { BiometricKind, Biometrics } from './types';

const KINDS: Record<Device.AuthenticationType, BiometricKind> = {
  [Device.AuthenticationType.FACIAL_RECOGNITION]: 'face',
  [Device.AuthenticationType.FINGERPRINT]: 'fingerprint',
  [Device.AuthenticationType.IRIS]: 'iris',
};

export const biometrics: Biometrics = {
  hasHardware: () => Device.hasHardwareAsync().catch(() => false),
  isEnrolled: () => Device.isEnrolledAsync().catch(() => false),
  kinds: async () =>
    (await Device.supportedAuthenticationTypesAsync().catch(() => [])).map((type) => KINDS[type]),
  async prompt({ message, cancelLabel }) {
    // With the fallback left on, the device's PIN, pattern or password may answer too, so success
    // doesn't prove that a sensor was used.
    const answer = await Device.authenticateAsync({
      promptMessage: message,
      cancelLabel,
      disableDeviceFallback: false,
    }).catch(() => ({ success: false }));
    return answer.success;
  },
};
