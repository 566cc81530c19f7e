/*
 * Runs a password reset by SMS code as a small state machine. Sending leaves a confirmation in a
 * ref; verifying turns it and the code into an ID token, which the server exchanges for the reset
 * token that permits the new password. Requests go through `run`, which sets `phase` and returns
 * it to idle, and the handlers start nothing while another phase lasts. Closing raises the opening
 * counter, so that late answers are dropped.
 */
import { useRef, useState } from 'react';
import {
  confirmFirebaseOtp,
  requireResetToken,
  saveRememberedPhoneDigits,
  sendFirebaseOtp,
} from '@/domain/phoneVerification';
import { dialogs } from '@/platform/dialogs';
import type { PhoneConfirmation } from '@/platform/types';
import type { OtpVerificationSheetProps } from '@/screens/auth/kit/OtpVerificationSheet';
import { passwordPolicyMessage } from '@/screens/auth/passwordPolicy';
import { configureApiBaseURL, getDefaultApiBaseUrl } from '@/server/http/baseUrl';
import { getErrorMessage, getServerMessage } from '@/server/http/errors';
import { authAPI } from '@/server/session/api';
import { digitsOf, normalizeIndianMobileDigits, normalizeIndianPhoneForFirebase } from '@/utils/phoneNumbers';

/**
 * Also what closing returns to, so no code or password stays in the state. The casts widen the
 * types; a bare `null` would not admit a text later.
 */
const START = {
  visible: false,
  phone: '',
  code: '',
  codeSent: false,
  otpFlowStarted: false,
  phase: 'idle' as OtpVerificationSheetProps['phase'],
  error: null as string | null,
  info: null as string | null,
  forgotNewPw: '',
  forgotNewPw2: '',
};

const SEND_FAILED = 'Could not send the OTP. Please try again in a moment.';

interface Options {
  /** True while the screen runs another request. */
  isBusy: boolean;
  /** Called while the number is typed, without its country code. */
  onPhoneDigits: (digits: string) => void;
}

/** Sets a new password by a code sent to the phone: the props of `OtpVerificationSheet`, which no screen opens. */
export function usePhonePasswordReset({ isBusy, onPhoneDigits }: Options): OtpVerificationSheetProps {
  const [state, setState] = useState(START);
  // A ref, as nothing drawn depends on it and handlers need its current value at once.
  const confirmation = useRef<PhoneConfirmation | null>(null);
  // Counts the openings of the sheet: an answer to a request from an earlier opening is dropped.
  const opening = useRef(0);
  // Merges into the latest state, so changes made after an `await` don't undo what was typed
  // meanwhile.
  const change = (next: Partial<typeof START>) => setState((before) => ({ ...before, ...next }));

  /** Runs one request and shows its failure in the sheet. */
  const run = async (
    phase: 'sending' | 'resending' | 'verifying',
    fallback: string,
    request: () => Promise<Partial<typeof START>>,
    onFailure: Partial<typeof START> = {},
  ) => {
    const asked = opening.current;
    change({ phase, error: null });
    // A failure becomes a state change like a success, so `run` doesn't reject on it and callers
    // needn't wait. The server's own message comes first, then the error's, then the fallback.
    const outcome = await request().catch((error) => ({
      ...onFailure,
      error: getServerMessage(error) || getErrorMessage(error) || fallback,
    }));
    // After a successful reset the sheet has already closed itself, so this change is skipped and
    // the state stays at `START`.
    if (asked === opening.current) change({ phase: 'idle', ...outcome });
  };

  const close = () => {
    opening.current += 1;
    confirmation.current = null;
    setState(START);
  };

  const send = async (phone: string) => {
    const asked = opening.current;
    const sent = await sendFirebaseOtp(phone);
    // Without this check, a code requested before closing could leave its confirmation to the next
    // opening.
    if (asked === opening.current) confirmation.current = sent;
  };

  const onSendOtp = () => {
    if (state.phase !== 'idle') return;
    const digits = normalizeIndianMobileDigits(state.phone);
    const phone = normalizeIndianPhoneForFirebase(state.phone) || state.phone;
    // Dropped before the new request, so a code can't be checked against an earlier number's
    // confirmation.
    confirmation.current = null;
    const afresh = { visible: true, phone, code: '', codeSent: false, info: null };
    // The text stays in the field as typed, so that the user can correct it.
    if (!digits) {
      change({ ...afresh, otpFlowStarted: false, error: 'Enter a valid 10-digit mobile number.' });
      return;
    }
    change({ ...afresh, otpFlowStarted: true });
    configureApiBaseURL(getDefaultApiBaseUrl());
    const sent = async () => {
      await send(phone);
      // Not awaited: the sheet moves on to the code without waiting for the number to be stored.
      void saveRememberedPhoneDigits(digits);
      return { codeSent: true, info: 'Enter the 6-digit code sent to your mobile via SMS.' };
    };
    void run('sending', SEND_FAILED, sent, { otpFlowStarted: false });
  };

  // Unlike a first send, this keeps the old confirmation until a new one arrives, so after a
  // failed resend the earlier code can still be tried.
  const onResend = () => {
    if (!state.phone || state.phase !== 'idle') return;
    change({ code: '' });
    const resent = async () => {
      await send(state.phone);
      return { info: 'A new 6-digit code was sent to your mobile via SMS.' };
    };
    void run('resending', SEND_FAILED, resent);
  };

  // Takes the code as an argument because an automatic submit may come before this render's
  // `state` holds the last digit.
  const verify = (code: string) => {
    if (state.phase !== 'idle' || isBusy) return;
    const sent = confirmation.current;
    // With no code sent yet, the same button requests one.
    if (!state.codeSent || !sent) return onSendOtp();
    const { phone, forgotNewPw: newPassword, forgotNewPw2: repeated } = state;
    const reset = async () => {
      const { idToken, phoneNumber } = await confirmFirebaseOtp(sent, code);
      await setPassword(idToken, phoneNumber || phone, newPassword);
      // Closing comes before the dialog, so the sheet is gone when the message appears.
      close();
      void dialogs.alert(
        'Password reset',
        'Your password has been updated. Please sign in with your new password.',
      );
      return {};
    };
    // Checked before any request, so a mistake in the form doesn't use up the code.
    const refusal = refuse(code, newPassword, repeated);
    if (refusal) change({ error: refusal });
    else void run('verifying', 'OTP verification failed.', reset);
  };

  return {
    ...state,
    purpose: 'forgot',
    busy: state.phase !== 'idle',
    onClose: close,
    onPhoneChange: (phone) => {
      // A code belongs to the number it was sent to, so editing the number discards the
      // confirmation and the typed code together.
      confirmation.current = null;
      change({ phone, code: '', codeSent: false, error: null, info: null });
      // Only a leading "+91" is a country code here: "+91 98765 43210" gives 9876543210, while
      // "91234 56789" keeps its 91.
      onPhoneDigits(digitsOf(phone.replace(/^\+91/, '')));
    },
    onCodeChange: (code) => change({ code, error: null }),
    onForgotPwChange: (forgotNewPw) => change({ forgotNewPw, error: null }),
    onForgotPw2Change: (forgotNewPw2) => change({ forgotNewPw2, error: null }),
    onSendOtp,
    onResend,
    onVerify: () => verify(state.code),
    onAutoSubmitCode: verify,
  };
}

/** Why the form can't be sent yet, or null. */
function refuse(code: string, password: string, repeated: string): string | null {
  // Counts digits only, so "123 456" passes.
  if (digitsOf(code).length !== 6) return 'Enter the 6-digit OTP.';
  // The policy comes first: two empty fields match, yet get the policy's message.
  return passwordPolicyMessage(password) ?? (password === repeated ? null : 'Passwords do not match.');
}

/**
 * The order is fixed: the second request needs the reset token from the first one's answer.
 */
async function setPassword(idToken: string, phoneNumber: string, newPassword: string): Promise<void> {
  configureApiBaseURL(getDefaultApiBaseUrl());
  const { data } = await authAPI.firebasePasswordResetVerify({
    idToken,
    phoneNumber,
    mobile: phoneNumber,
  });
  await authAPI.resetPasswordOtp({ resetToken: requireResetToken(data), newPassword });
}
