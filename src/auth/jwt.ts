import { ids } from '@/platform/ids';

/** When the token was issued, in ms; null when it doesn't say. The signature is the server's business. */
export function getJwtIatMs(token: string | null | undefined): number | null {
  return readClaimMs(token, 'iat');
}

/** When the token expires, in ms; null when it doesn't say: such a token counts as fresh. */
export function getJwtExpMs(token: string | null | undefined): number | null {
  return readClaimMs(token, 'exp');
}

/** A token is renewed when it has less than this left. */
const FRESH_FOR_MS = 60_000;

export function isExpiring(token: string | null | undefined): boolean {
  const expiresAt = getJwtExpMs(token);
  return expiresAt !== null && expiresAt - Date.now() < FRESH_FOR_MS;
}

function readClaimMs(token: string | null | undefined, claim: 'iat' | 'exp'): number | null {
  const payload = token?.split('.')[1];
  if (!payload) return null;
  try {
    const seconds = JSON.parse(new TextDecoder().decode(ids.base64Decode(payload)))[claim];
    return typeof seconds === 'number' && seconds !== 0 ? seconds * 1000 : null;
  } catch {
    return null;
  }
}
