/*
 * Checks both readings of a typed number: national digits and the form for verification. Ten
 * digits pass whatever they are, even zeros; twelve need 91 in front. A foreign number is kept for
 * verification if it starts with a plus.
 */
import { normalizeIndianMobileDigits, normalizeIndianPhoneForFirebase } from './phoneNumbers';

test.each([
  ['98765 43210', '9876543210', '+919876543210'],
  ['+91 98765-43210', '9876543210', '+919876543210'],
  ['९८७६५ ४३२१०', '9876543210', '+919876543210'],
  ['919876543210', '9876543210', '+919876543210'],
  ['09876543210', '9876543210', '+919876543210'],
  ['0000000000', '0000000000', '+910000000000'],
  ['12345', '', ''],
  ['1234567890123', '', ''],
  [' +44 20 7946 0958', '', '+44 20 7946 0958'],
  [undefined, '', ''],
])('%p is the national number %p, for verification %p', (typed, national, verification) => {
  expect(normalizeIndianMobileDigits(typed)).toBe(national);
  expect(normalizeIndianPhoneForFirebase(typed)).toBe(verification);
});
