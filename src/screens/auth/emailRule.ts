import { normalizeIndianMobileDigits } from '@/utils/phoneNumbers';

/** A name, "@", a domain, a dot and a last part; the text must be trimmed. */
export const isEmail = (text: string): boolean => /^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(text);

export const INVALID_EMAIL = 'Please enter a valid email address.';

/** What to sign in with: an e-mail address, or the mobile number of kitchen staff; '' when it is neither. */
export function readSignInName(typed: string): string {
  const name = typed.trim();
  if (isEmail(name)) return name;
  return /^[\d\s+()-]+$/.test(name) ? normalizeIndianMobileDigits(name) : '';
}
