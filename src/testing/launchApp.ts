import { sandbox } from '@/platform/sandbox';
import type { SentRequest, Server } from './transport';

/**
 * Starts the app's session, client and queue from nothing, as after the app was closed: what the device stores is still
 * there, what was in memory is gone.
 */
export function launchApp(server: Server, log: SentRequest[] = []) {
  jest.resetModules();
  jest.doMock('@/platform/sandbox', () => ({ sandbox }));
  const load = <T>(path: string): T => require(path);

  const { apiClient, ...client } = load<typeof import('./api')>('@/testing/api');
  const { transportTo } = load<typeof import('./transport')>('./transport');
  apiClient.defaults.adapter = transportTo(server, log);

  const auth = load<typeof import('@/server/session')>('@/server/session');
  const queue = load<typeof import('@/server/offline/offlineMutationQueue')>(
    '@/server/offline/offlineMutationQueue',
  );
  const { useAuthStore } = load<typeof import('@/server/session/authStore')>('@/server/session/authStore');
  auth.bindAuthConsumers();
  return { ...client, apiClient, ...auth, session: auth.AuthSessionManager, ...queue, useAuthStore };
}

export type TestApp = ReturnType<typeof launchApp>;

/** An access token that expires in `lifeMs`. */
export function tokenFor(lifeMs: number, name = 'access'): string {
  const seconds = (ms: number) => Math.floor(ms / 1000);
  const claims = { iat: seconds(Date.now()), exp: seconds(Date.now() + lifeMs), name };
  return `head.${Buffer.from(JSON.stringify(claims)).toString('base64url')}.signature`;
}

export const MINUTE = 60_000;

/** Puts a session on the device, as the app had stored it before it was closed. */
export function storeSession(session: {
  accessToken?: string;
  refreshToken?: string;
  apiBaseUrl?: string;
  generation?: number;
  user?: object;
}): void {
  const { accessToken, refreshToken, generation, user } = session;
  const apiBaseUrl = session.apiBaseUrl ?? 'https://api.tavolex.test/api';
  const secure = sandbox.memory<string>('secureStore');
  if (accessToken) secure.set('tavolex_secure_access_v1', accessToken);
  if (refreshToken) secure.set('tavolex_secure_refresh_v1', refreshToken);
  secure.set('tavolex_secure_tenant_bind_v1', JSON.stringify({ tenantKey: null, apiBaseUrl }));
  if (generation) {
    const meta = { sessionId: 'stored', generation, tokenVersion: 1, apiBaseUrl, issuedAt: Date.now() };
    secure.set('tavolex_secure_session_meta_v1', JSON.stringify(meta));
  }
  if (user) sandbox.memory('storage').set('tavolex_cached_user_json_v1', JSON.stringify(user));
}
