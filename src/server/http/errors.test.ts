/*
 * Checks which sentence a user gets for a failure and which failures count as trouble with the
 * session. Most errors here are plain objects, which works because the checks read fields instead
 * of testing classes. The table fixes the order of the checks too, since one error can fit several
 * of them.
 */
import {
  AuthSessionEndedError,
  AuthTransientError,
  authRejectForRefreshOutcome,
  isAuthHttpError,
  sanitizeUserFacingError,
} from './errors';

const reply = (status: number, data: object = {}) => ({
  message: `Request failed with status code ${status}`,
  response: { status, data },
});
const FALLBACK = 'Could not complete. Please try again.';

// The 403 row gets the fallback although the server sent a readable sentence, because session
// trouble is checked first. "Bad token number" fails the word filter, and then so does the error's
// own "status code 400".
it.each([
  ['an ended session', new AuthSessionEndedError('TOKEN_EXPIRED'), 'Please sign in again.'],
  ['a recovering session', new AuthTransientError(), FALLBACK],
  ['a missing right', reply(403, { message: 'Only owners may do this.' }), FALLBACK],
  ['a queued write', { code: 'ERR_OFFLINE' }, 'You are offline. Changes will sync when connected.'],
  ['no network', { message: 'Network Error' }, 'Network unavailable. Check your connection and try again.'],
  ['no answer in time', { code: 'ECONNABORTED' }, 'Request timed out. Please try again.'],
  ['a sign-out meanwhile', { code: 'ERR_CANCELED', message: 'AUTH_CANCELLED:logout' }, FALLBACK],
  ['a sentence of the server', reply(404, { message: 'This table is gone.' }), 'This table is gone.'],
  ['technical words of the server', reply(400, { message: 'Bad token number' }), FALLBACK],
  ['an error of the app', new Error('Printer not connected'), 'Printer not connected'],
  ['an internal mark', new Error('OfflineError'), FALLBACK],
  ['nothing', undefined, FALLBACK],
])('tells the user about %s', (_name, error, text) => {
  expect(sanitizeUserFacingError(error)).toBe(text);
});

it('recognises trouble with the session by status, code or words', () => {
  const found = [
    reply(401),
    reply(500, { code: 'AUTH_FAILED' }),
    { message: 'Failed: 401 from server' },
    { message: 'Session expired' },
    { isAuthTransient: true },
  ];
  expect(found.map(isAuthHttpError)).toEqual(found.map(() => true));
  // "4015" contains 401 but not as a whole word, so the order number isn't taken for a status.
  const others = [null, reply(404), { message: 'Order 4015 is gone' }, { message: 'Network Error' }];
  expect(others.map(isAuthHttpError)).toEqual(others.map(() => false));
  expect(authRejectForRefreshOutcome('TIMEOUT', false)).toMatchObject({
    outcome: 'TIMEOUT',
    isAuthTransient: true,
  });
  // A null outcome lets the constructor's default, "unauthorized", apply.
  expect(authRejectForRefreshOutcome(null, true)).toMatchObject({ outcome: 'unauthorized' });
});
