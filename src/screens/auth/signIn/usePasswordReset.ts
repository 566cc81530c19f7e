/*
 * Leads the user through a password reset by e-mail: ask for the address, check it, request the
 * link, report the outcome. `isSending` is true only during the server request, not while a dialog
 * is open.
 */
import { useState } from 'react';
import { dialogs } from '@/platform/dialogs';
import { INVALID_EMAIL, isEmail, readSignInName } from '@/screens/auth/emailRule';
import { configureApiBaseURL, getDefaultApiBaseUrl } from '@/server/http/baseUrl';
import { sanitizeUserFacingError } from '@/server/http/errors';
import { authAPI } from '@/server/session/api';
import { membersOf, readText } from '@/utils/serverValues';

/**
 * An address is ruled out first because it reads as a sign-in name too.
 */
const isMobile = (typed: string) => !isEmail(typed) && readSignInName(typed) !== '';

/** Asks for an e-mail address and has the server send a link for a new password to it. */
export function usePasswordReset() {
  const [isSending, setSending] = useState(false);

  const onForgotPassword = async (typedEmail: string) => {
    const answer = await dialogs.prompt({
      title: 'Reset password',
      message:
        'Enter the email on your account. We will send a reset link if it exists.\n\nIf you sign in with a mobile number, ask the owner for a new password.',
      value: typedEmail.trim(),
      confirm: 'Send link',
    });
    // A dismissed prompt and a blank answer both end here without a message.
    const email = answer?.trim().toLowerCase();
    if (!email) return;
    // Must come before the address check, which would call a number an invalid email instead of
    // telling the user whom to ask.
    if (isMobile(email)) return dialogs.alert('Reset password', 'Ask the owner for a new password.');
    if (!isEmail(email)) return dialogs.alert('Invalid email', INVALID_EMAIL);
    setSending(true);
    // Failures come back as a title and text, not as a rejection, so the flag is cleared without a
    // `finally`.
    const [title, text] = await requestResetLink(email);
    setSending(false);
    await dialogs.alert(title, text);
  };

  return { isSending, onForgotPassword };
}

/** The title and text that tell the user how it went. */
async function requestResetLink(email: string): Promise<[title: string, text: string]> {
  try {
    configureApiBaseURL(getDefaultApiBaseUrl());
    const { data } = await authAPI.forgotPassword(email);
    return [
      'Check your email',
      readText(membersOf(data).message) ||
        'If an account exists with that email, a password reset link has been sent.',
    ];
  } catch (error) {
    return ['Could not send reset email', sanitizeUserFacingError(error, 'Please try again in a moment.')];
  }
}
