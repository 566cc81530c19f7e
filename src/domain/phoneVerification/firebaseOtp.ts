/*
 * Proves a phone number with an SMS code from the phone auth library, in two calls.
 * `sendFirebaseOtp` passes the preflight checks and returns a confirmation, which the caller must
 * hold, as nothing is kept here. `confirmFirebaseOtp` takes it back with the typed code and gives
 * an ID token. Errors of the library go through `logOtpFailure` and come out as texts for the
 * user.
 */
import { phoneAuth } from '@/platform/phoneAuth';
import type { PhoneConfirmation } from '@/platform/types';
import { normalizeIndianPhoneForFirebase } from '@/utils/phoneNumbers';
import { collectOtpDiagnosticContext, logOtpAttempt, logOtpFailure } from './otpDiagnostics';
import { assertInAppOtpAllowed, getPlayServicesStatus } from './otpPreflight';
import { requireOtp } from './serverOtp';

export interface PhoneVerificationResult {
  idToken: string;
  /** As the verification service gives it; '' when it gives none. */
  phoneNumber: string;
}

/** Real verification of app and device, without the shortcuts for tests. Never fails. */
export function initFirebasePhoneAuthSettings(): void {
  try {
    phoneAuth.setTestingSwitches({ forceRecaptcha: false, appVerificationDisabled: false });
  } catch {
    // Both shortcuts are off unless somebody has switched them on.
  }
}

/** Sends a code by SMS. What it gives is for `confirmFirebaseOtp`. */
export async function sendFirebaseOtp(typedMobile: string): Promise<PhoneConfirmation> {
  const phone = normalizeIndianPhoneForFirebase(typedMobile);
  if (!phone) throw new Error('Enter a valid 10-digit mobile number.');
  initFirebasePhoneAuthSettings();
  // Each digit with at least four more behind it becomes a dot: "+919876543210" is logged as
  // "+••••••••3210".
  const maskedPhone = phone.replace(/\d(?=\d{4})/g, '•');

  // A refusal is logged and thrown on as it is, so its reason reaches the user word for word. The
  // status is asked for again because the error doesn't carry it.
  const playServices = await assertInAppOtpAllowed().catch(async (error) => {
    logOtpAttempt('send', {
      maskedPhone,
      playServices: await getPlayServicesStatus(),
      blocked: 'pre_flight',
    });
    throw error;
  });
  // Null means that the diagnostic is missing or has failed. The preflight lets that pass; the
  // sending stops here.
  if (!playServices) {
    throw new Error(
      'In-app OTP requires a native Android build with Firebase diagnostics. Rebuild the app and try again.',
    );
  }
  logOtpAttempt('send', { maskedPhone, playServices, expectedVerification: 'play_integrity' });

  try {
    return await phoneAuth.signInWithPhone(phone);
  } catch (error) {
    const { likelyMethod, userMessage } = logOtpFailure('send', error);
    throw new Error(
      likelyMethod === 'recaptcha_web'
        ? "Browser verification is disabled. Use a physical Android device with Google Play, register the build's signing keys with Firebase, and reinstall the app."
        : userMessage,
    );
  }
}

export async function confirmFirebaseOtp(
  confirmation: PhoneConfirmation,
  typedCode: string,
): Promise<PhoneVerificationResult> {
  // Stands before the `try`, so a code without six digits fails with its own text and isn't logged
  // as an attempt.
  const code = requireOtp(typedCode);
  initFirebasePhoneAuthSettings();
  logOtpAttempt('confirm', collectOtpDiagnosticContext());
  try {
    const answer = await confirmation.confirm(code);
    // This error also lands in the `catch` below. No rule matches its text, so it comes out
    // unchanged.
    if (!answer) throw new Error('OTP verification failed. Please request a new OTP.');
    const { user } = answer;
    return { idToken: await user.getIdToken(true), phoneNumber: user.phoneNumber ?? '' };
  } catch (error) {
    throw new Error(logOtpFailure('confirm', error).userMessage);
  }
}
