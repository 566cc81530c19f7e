/*
 * Turns the device's biometrics into plain answers for the lock. A sensor that can't be asked
 * counts as absent and a failed prompt as a refusal, so callers need no error handling of their
 * own.
 */
import { biometrics } from '@/platform/biometrics';
import type { BiometricKind } from '@/platform/types';

export interface BiometricCapability {
  hasHardware: boolean;
  isEnrolled: boolean;
  /** The kind that the app names, where the device has several. */
  kind: BiometricKind | 'none';
}

/**
 * The order here decides, not the device's: ['fingerprint', 'face'] gives 'face'.
 */
const PREFERRED: readonly BiometricKind[] = ['face', 'fingerprint', 'iris'];

export async function getBiometricCapability(): Promise<BiometricCapability> {
  try {
    const [hasHardware, isEnrolled, kinds] = await Promise.all([
      biometrics.hasHardware(),
      biometrics.isEnrolled(),
      biometrics.kinds(),
    ]);
    return { hasHardware, isEnrolled, kind: PREFERRED.find((kind) => kinds.includes(kind)) ?? 'none' };
  } catch {
    return { hasHardware: false, isEnrolled: false, kind: 'none' };
  }
}

const LABELS = { face: 'Face Unlock', fingerprint: 'Fingerprint', iris: 'Iris', none: 'Biometrics' };

/**
 * A kind that has no label at run time gets the general one.
 */
export const biometricLabel = (kind: BiometricCapability['kind']): string => LABELS[kind] ?? LABELS.none;

/** False also when the user cancels. */
export const authenticateBiometric = (message: string): Promise<boolean> =>
  biometrics.prompt({ message, cancelLabel: 'Use PIN' }).catch(() => false);
