/*
 * Sends and checks codes that the restaurant server delivers, for sign-up and for a forgotten
 * password. Each flow starts with a send function, whose `ref` holds the id that the matching
 * verify and resend functions need; the caller keeps it. Typed numbers and codes are reduced to
 * digits and checked before a request goes out, and replies are read as unknown data, member by
 * member.
 */
import { authAPI } from '@/server/session/api';
import { digitsOf, formatIndianPhoneE164, normalizeIndianMobileDigits } from '@/utils/phoneNumbers';
import { membersOf, readFlag, readText, textOf } from '@/utils/serverValues';

/** A code that the restaurant server has sent. */
export interface ServerOtpChallenge {
  /** What a check or a resend refers to. Null when there is nothing to verify: the server doesn't tell anybody why. */
  ref: { kind: 'registration'; userId: string } | { kind: 'forgot'; challengeId: string } | null;
  message: string;
  phoneE164: string;
  /**
   * Undefined when the server sends no warning or an empty one.
   */
  deliveryWarning?: string;
}

/**
 * The form is spread into the request, so a member added here is sent to the server as well.
 */
interface Registration {
  fullName: string;
  restaurantName: string;
  mobile: string;
  email: string;
  password: string;
}

const otpDelivery = 'server_sms';

/**
 * Fails on a bad number, on a reply without a user id, and when no channel took the code. A
 * challenge that is returned therefore has a `ref`.
 */
export async function sendServerRegistrationOtp(form: Registration): Promise<ServerOtpChallenge> {
  const mobile = requireMobile(form.mobile);
  const { data } = await authAPI.registerOtp({
    ...form,
    mobile,
    email: form.email.trim(),
    confirmPassword: form.password,
    otpDelivery,
  });
  const reply = membersOf(data);
  const userId = textOf(reply.userId);
  if (!userId) throw new Error('Could not start verification. Please try again.');
  const { sms, email, whatsapp } = membersOf(reply.deliveryChannels);
  // One channel is enough. A reply without `deliveryChannels` counts as not delivered, even if it
  // has a user id.
  if (![sms, email, whatsapp].some(readFlag)) {
    throw new Error(
      readText(reply.message) || 'Could not send verification code. Please try again in a minute.',
    );
  }
  return {
    ref: { kind: 'registration', userId },
    ...describeSending(reply, mobile, 'Enter the 6-digit code sent to your mobile.'),
  };
}

/**
 * Gives the server's reply unread; the caller has to check its shape.
 */
export async function verifyServerRegistrationOtp(userId: string, code: string): Promise<unknown> {
  const { data } = await authAPI.verifyRegistrationOtp({ userId, otp: requireOtp(code) });
  return data;
}

export async function resendServerRegistrationOtp(userId: string): Promise<string> {
  const { data } = await authAPI.resendOtp({ userId, type: 'registration', otpDelivery });
  return readText(membersOf(data).message) || 'A new code was sent to your mobile.';
}

/**
 * Unlike at sign-up, a reply without an id is no error: `ref` is null and the message stays
 * neutral, so the screen doesn't reveal whether the number has an account.
 */
export async function sendServerForgotPasswordOtp(typedMobile: string): Promise<ServerOtpChallenge> {
  const identifier = requireMobile(typedMobile);
  const { data } = await authAPI.forgotPasswordOtp({ identifier, otpDelivery });
  const reply = membersOf(data);
  const challengeId = textOf(reply.challengeId);
  return {
    ref: challengeId ? { kind: 'forgot', challengeId } : null,
    ...describeSending(reply, identifier, 'If an account exists, a verification code was sent via SMS.'),
  };
}

/** The token with which the new password is set. */
export async function verifyServerForgotPasswordOtp(challengeId: string, code: string): Promise<string> {
  const { data } = await authAPI.verifyForgotPasswordOtp({ challengeId, otp: requireOtp(code) });
  return requireResetToken(data);
}

export async function resendServerForgotPasswordOtp(challengeId: string): Promise<string> {
  // The resend request is shared with sign-up, which passes a user id. Here the challenge id fills
  // that member too.
  const { data } = await authAPI.resendOtp({
    userId: challengeId,
    challengeId,
    type: 'forgot_password',
    otpDelivery,
  });
  return readText(membersOf(data).message) || 'A new verification code was sent to your mobile.';
}

/** The token in the server's answer to a code that was right. */
export function requireResetToken(reply: unknown): string {
  // A missing or blank token must stop here, or the user would go on to choose a password that
  // can't be set.
  const token = textOf(membersOf(reply).resetToken);
  if (!token) throw new Error('Password reset token was not issued.');
  return token;
}

/** The six digits of a typed code. */
export function requireOtp(code: string): string {
  // Separators are dropped before counting: "123 456" gives "123456", while "12 345" has five
  // digits and fails.
  const digits = digitsOf(code);
  if (digits.length !== 6) throw new Error('Enter the 6-digit OTP.');
  return digits;
}

function requireMobile(typed: string): string {
  const digits = normalizeIndianMobileDigits(typed);
  if (!digits) throw new Error('Enter a valid 10-digit mobile number.');
  return digits;
}

/**
 * The server's own message wins over the flow's default. `mobile` must be the checked digits from
 * `requireMobile`: "9876543210" becomes "+919876543210".
 */
function describeSending(reply: Record<string, unknown>, mobile: string, message: string) {
  return {
    message: readText(reply.message) || message,
    phoneE164: formatIndianPhoneE164(mobile),
    deliveryWarning: readText(reply.deliveryWarning) || undefined,
  };
}
