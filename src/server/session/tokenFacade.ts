import { AuthSessionManager } from './AuthSessionManager';

/*
 * Tokens as the rest of the app may see them. Whoever tries to write them past the session's manager is refused, for a
 * token that changes without its session is lost at the next refresh.
 */

export interface MemoryTokens {
  accessToken: string | null;
  refreshToken: string | null;
}

export function getMemoryTokens(): MemoryTokens {
  return {
    accessToken: AuthSessionManager.getAccessToken(),
    refreshToken: AuthSessionManager.getRefreshToken(),
  };
}

function refuseWrite(operation: string): never {
  throw new Error(
    `[Auth] Direct token write via ${operation} is forbidden. Use AuthSessionManager (establishSession / rotateTokens / logout).`,
  );
}

export function setMemoryTokens(): never {
  return refuseWrite('setMemoryTokens');
}

export async function setStoredAuthToken(): Promise<never> {
  return refuseWrite('setStoredAuthToken');
}

export async function setStoredRefreshToken(): Promise<never> {
  return refuseWrite('setStoredRefreshToken');
}

export const hydrateAuthTokensFromStorage = AuthSessionManager.hydrate;

export async function getTokens(): Promise<MemoryTokens> {
  await AuthSessionManager.hydrate();
  return getMemoryTokens();
}

export const removeStoredAuthToken = () => AuthSessionManager.logoutLocal('remove_access');
export const removeStoredRefreshToken = () => AuthSessionManager.logoutLocal('remove_refresh');
export const clearStoredAuthSession = () => AuthSessionManager.logoutLocal('clear_session');

export function persistLoginSession(session: {
  accessToken: string;
  refreshToken?: string | null;
  userJson?: string;
}): Promise<void> {
  return AuthSessionManager.establishSession({ ...session, reason: 'persistLoginSession' });
}
