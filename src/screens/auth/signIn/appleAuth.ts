import { appleSignIn } from '@/platform/appleSignIn';
import { ids } from '@/platform/ids';
import { isRecord } from '@/utils/serverValues';

/* No screen offers it, for this app has no build for Apple's devices. */

/** What `loginWithApple` of the auth store takes. */
interface AppleSignInResult {
  identityToken: string;
  authorizationCode: string | null;
  /** Stays the same for this user. */
  appleUserId: string;
  email: string | null;
  fullName: string | null;
  /** Apple puts this value's hash into the token. So the server can tell that the token is for this sign-in. */
  nonce: string;
}

/** The user closed Apple's dialog: show no error. */
export class AppleSignInCancelled extends Error {
  override readonly name = 'AppleSignInCancelled';

  constructor() {
    super('Apple sign in was cancelled');
  }
}

export const isAppleAuthAvailable = (): Promise<boolean> => appleSignIn.available();

export async function signInWithApple(): Promise<AppleSignInResult> {
  const nonce = ids.uuid();
  const answer = await appleSignIn.request({ nonce: await ids.sha256Hex(nonce) }).catch((error: unknown) => {
    if (isRecord(error) && error.code === 'ERR_REQUEST_CANCELED') throw new AppleSignInCancelled();
    throw error instanceof Error ? error : new Error('Apple sign in failed');
  });
  if (!answer.identityToken) {
    throw new Error('Apple did not return an identity token. Please try again.');
  }
  const { givenName, familyName } = answer.fullName ?? {};
  const names = [givenName, familyName].map((name) => name?.trim()).filter(Boolean);
  return {
    identityToken: answer.identityToken,
    authorizationCode: answer.authorizationCode || null,
    appleUserId: answer.user,
    email: answer.email || null,
    fullName: names.join(' ') || null,
    nonce,
  };
}
