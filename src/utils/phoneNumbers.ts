import { latinDigits } from './latinDigits';

export const digitsOf = (text: string | null | undefined): string =>
  latinDigits(text ?? '').replace(/\D/g, '');

/** The ten digits of an Indian mobile number, however it was typed; '' when it is none. */
export function normalizeIndianMobileDigits(typed?: string | null): string {
  const digits = digitsOf(typed);
  const isNational = digits.length === 10;
  const hasPrefix = /^(91\d{10}|0\d{10})$/.test(digits);
  return isNational || hasPrefix ? digits.slice(-10) : '';
}

export function formatIndianPhoneE164(typed?: string | null): string {
  const digits = normalizeIndianMobileDigits(typed);
  return digits && `+91${digits}`;
}

/** Like `formatIndianPhoneE164`, but lets a number with a country code of its own pass as it was typed. */
export function normalizeIndianPhoneForFirebase(typed?: string | null): string {
  const text = (typed ?? '').trim();
  return formatIndianPhoneE164(text) || (text.startsWith('+') ? text : '');
}
