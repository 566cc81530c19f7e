/*
 * Checks the pure helpers behind the settings forms: what counts as a valid entry, how a record
 * becomes form texts and how edits become the server's format. The tables pair typed texts with
 * the expected verdict, while the change test runs one record through the form and change
 * functions in turn. Nothing is rendered or sent.
 */
import { faultOfPasswords } from './changePassword';
import { paymentChange, paymentFormOf, upiLooksValid } from './paymentForm';
import { getInitials, shiftDateLabel } from './profileWords';
import { isValidGstNumber, normalizeGstInput, restaurantChange, restaurantFormOf } from './restaurantForm';

// One rule per refused row: at least two characters before the @, a letter right after it, at
// least three characters there in all, and no blank inside. Outer blanks are trimmed first.
test.each([
  ['', true],
  [' restaurant@okaxis ', true],
  ['r@okaxis', false],
  ['restaurant@1axis', false],
  ['restaurant@ok', false],
  ['my restaurant@okaxis', false],
])('the UPI id %j is right: %p', (typed, isRight) => {
  expect(upiLooksValid(typed)).toBe(isRight);
});

test.each([
  ['', true],
  ['27 abcde1234f1z5', true],
  ['27ABCDE1234F1Z', false],
  ['27ABCDE1234F0Z5', false],
])('the GST number %j is right: %p', (typed, isRight) => {
  expect(isValidGstNumber(typed)).toBe(isRight);
});

test('a GST number is written as it is printed', () => {
  expect(normalizeGstInput(' 27abcde1234f1z5 and more')).toBe('27ABCDE1234F1Z5');
});

/**
 * Longitude comes first in `coordinates`, so 18.5 is the latitude.
 */
const record = {
  address: '14 Amber Lane',
  location: { coordinates: [73.8, 18.5] },
  settings: { allowOnlinePayment: false },
};

test('only what was changed is sent, and a position as a whole', () => {
  const restaurant = restaurantFormOf(record);
  expect(
    restaurantChange({ ...restaurant, latitude: '18.6' }, { latitude: '18.6', upiId: ' a@okaxis ' }),
  ).toEqual({
    upiId: 'a@okaxis',
    latitude: '18.6',
    longitude: '73.8',
  });
  // `Number('0')` is falsy, so a typed zero falls back to 15.
  expect(restaurantChange(restaurant, { defaultPrepTime: '0' })).toEqual({ defaultPrepTime: 15 });

  const payment = paymentFormOf(record);
  expect(payment).toMatchObject({
    businessAddress: '14 Amber Lane',
    allowOnlinePayment: false,
    allowOfflinePayment: true,
  });
  // An emptied position is still sent, as two empty texts, whereas an empty change sends nothing.
  const nowhere = { latitude: '', longitude: '' };
  expect(paymentChange({ ...payment, ...nowhere }, { ...nowhere, allowOnlinePayment: true })).toEqual({
    ...nowhere,
    settings: { allowOnlinePayment: true },
  });
  expect(paymentChange(payment, {})).toEqual({});
});

test.each([
  [' ', 'long enough', 'long enough', 'Enter your current password.'],
  ['old', 'long enough', 'Long enough', 'New passwords do not match.'],
  ['old', '', '', 'New password must be at least 8 characters.'],
  ['old', '8 letter', '8 letter', null],
])('passwords %j, %j and %j: %p', (current, next, confirmation, fault) => {
  expect(faultOfPasswords(current, next, confirmation)).toBe(fault);
});

test('a person and a day in short', () => {
  expect([
    getInitials('meera  salunke'),
    getInitials('Asha'),
    getInitials('', 'x@y.test'),
    getInitials(' '),
  ]).toEqual(['MS', 'AS', 'X@', '?']);
  expect([shiftDateLabel('2026-12-17'), shiftDateLabel(null)]).toEqual(['17 Dec', 'No active shift']);
});
