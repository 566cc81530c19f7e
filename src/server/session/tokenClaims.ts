import { ids } from '@/platform/ids';

/**
 * When the token was issued, or expires, in ms of the server's clock; null when it doesn't say. The signature is the server's
 * business.
 */
export function readClaimMs(token: string | null | undefined, claim: 'iat' | 'exp'): number | null {
  const payload = token?.split('.')[1];
  if (!payload) return null;
  try {
    const seconds = JSON.parse(new TextDecoder().decode(ids.base64Decode(payload)))[claim];
    return typeof seconds === 'number' && seconds !== 0 ? seconds * 1000 : null;
  } catch {
    return null;
  }
}
