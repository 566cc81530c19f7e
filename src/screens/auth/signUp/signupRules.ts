/*
 * Decides what is wrong with a registration, from the typed values alone. While the user moves
 * through the steps, one step is checked and its first mistake told. Before sending, the steps are
 * checked in order and the first faulty one is returned with its number, so that the caller can go
 * back there. Both ways share the email and password checks and differ in some of their texts.
 */
import { INVALID_EMAIL, isEmail } from '@/screens/auth/emailRule';
import { passwordPolicyMessage } from '@/screens/auth/passwordPolicy';
import type { SignupStep } from './OnboardingStepper';

export interface SignupFields {
  restaurantName: string;
  /** Digits only. */
  mobile: string;
  ownerName: string;
  email: string;
  password: string;
}

export type SignupErrors = Partial<Record<keyof SignupFields, string>>;

const NO_NAME = 'Please enter your full name.';

/**
 * Returns undefined for a good address. Blanks around it are accepted, so the sender has to trim
 * it as well.
 */
function emailMistake(email: string): string | undefined {
  if (!email.trim()) return 'Please enter your business email address.';
  return isEmail(email.trim()) ? undefined : INVALID_EMAIL;
}

/** The mistakes on this step, or null when the user may go on. */
export function findMistake(step: SignupStep, fields: SignupFields): SignupErrors | null {
  if (step === 1) {
    return fields.restaurantName.trim() ? null : { restaurantName: 'What is your restaurant or brand name?' };
  }
  if (step === 2) {
    // Counts characters without looking at them, which relies on the field holding digits only.
    return fields.mobile.length === 10 ? null : { mobile: 'Enter a valid 10-digit mobile number.' };
  }
  if (step === 3) {
    if (!fields.ownerName.trim()) return { ownerName: NO_NAME };
    const email = emailMistake(fields.email);
    return email ? { email } : null;
  }
  const password = passwordPolicyMessage(fields.password);
  return password ? { password } : null;
}

/** Checks all steps once more before anything is sent, and returns the first one with mistakes. */
export function findMistakes(fields: SignupFields): { step: SignupStep; errors: SignupErrors } | null {
  if (!fields.restaurantName.trim()) {
    return { step: 1, errors: { restaurantName: 'Please enter your restaurant or brand name.' } };
  }
  if (fields.mobile.length !== 10) {
    return { step: 2, errors: { mobile: 'Please enter a valid mobile number.' } };
  }
  // Name and email are both worked out before returning, so that step 3 can mark the two together.
  // The one without a mistake stays undefined and shows nothing.
  const ownerName = fields.ownerName.trim() ? undefined : NO_NAME;
  const email = emailMistake(fields.email);
  if (ownerName || email) return { step: 3, errors: { ownerName, email } };
  const password = passwordPolicyMessage(fields.password);
  return password ? { step: 4, errors: { password } } : null;
}
