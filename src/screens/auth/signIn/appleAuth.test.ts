/*
 * Runs the Apple sign-in against a spy in place of the platform's dialog, and checks the nonce,
 * the tidied result and the failures.
 */
import { appleSignIn } from '@/platform/appleSignIn';
import { ids } from '@/platform/ids';
import { AppleSignInCancelled, signInWithApple } from './appleAuth';

/**
 * The blanks are deliberate: the empty code must become null, and the family name of one space
 * must drop out, leaving "Anita".
 */
const answer = {
  identityToken: 'token',
  authorizationCode: '',
  user: 'apple-1',
  email: null,
  fullName: { givenName: ' Anita ', familyName: ' ' },
};

test('Apple is given the digest of a fresh nonce, the server the nonce itself', async () => {
  const request = jest.spyOn(appleSignIn, 'request').mockResolvedValue(answer);
  const result = await signInWithApple();
  expect(result).toMatchObject({
    identityToken: 'token',
    authorizationCode: null,
    appleUserId: 'apple-1',
    email: null,
    fullName: 'Anita',
  });
  // Hashing the returned nonce again proves that both sides got the same one.
  expect(request).toHaveBeenCalledWith({ nonce: await ids.sha256Hex(result.nonce) });
  expect((await signInWithApple()).nonce).not.toBe(result.nonce);
});

test('a cancelled sign-in, a failed one and one without a token are told apart', async () => {
  const request = jest.spyOn(appleSignIn, 'request');
  // Only the code marks a cancellation; the message plays no part.
  request.mockRejectedValueOnce(Object.assign(new Error('x'), { code: 'ERR_REQUEST_CANCELED' }));
  await expect(signInWithApple()).rejects.toThrow(AppleSignInCancelled);
  // A rejection that isn't an `Error` carries no message to show, so the general one replaces it.
  request.mockRejectedValueOnce('no error object');
  await expect(signInWithApple()).rejects.toThrow('Apple sign in failed');
  request.mockResolvedValueOnce({ ...answer, identityToken: null });
  await expect(signInWithApple()).rejects.toThrow(
    'Apple did not return an identity token. Please try again.',
  );
});
