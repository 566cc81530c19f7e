import { digitsOf, normalizeIndianMobileDigits } from '@/utils/phoneNumbers';

/**
 * The ten national digits, or as many as have been typed. A number that was pasted or filled in by the system often
 * brings its country code or a leading zero along, which must not push its last digits out.
 */
export function mobileDigitsOf(text: string): string {
  return normalizeIndianMobileDigits(text) || digitsOf(text).slice(0, 10);
}

/** Ten digits as five, a space and five. A country code counts as digits like any other. */
export function formatIndianMobileDisplay(text: string): string {
  const digits = digitsOf(text).slice(0, 10);
  return digits.length > 5 ? `${digits.slice(0, 5)} ${digits.slice(5)}` : digits;
}
