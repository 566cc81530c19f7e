import { getNativeDeviceId } from '@/platform/deviceId';
import { keepServerTime, learnServerTime } from './serverClock';
import {
  createSessionIdentity,
  getSessionIdentity,
  type SessionIdentity,
  serializeSessionMeta,
} from './sessionIdentity';
import { resolveTenantBinding } from './tenantBinding';
import { getPersistedMemoryTokens, persistSessionTokens } from './tokenStorage';

/** The store of the screens, which shows the token and the user but owns neither. */
interface SessionMirror {
  setAccessToken(token: string): void;
  clear(): void;
}

let mirror: SessionMirror | null = null;

export function mirrorSession(next: SessionMirror): void {
  mirror = next;
}

export function mirrorAccessToken(token: string | null): void {
  try {
    if (token) mirror?.setAccessToken(token);
    else mirror?.clear();
  } catch {
    // A screen that fails to redraw must not make the session fail.
  }
}

/** Stores tokens and identity together. Rejects when the device fails to. */
export function persistIdentity(identity: SessionIdentity): Promise<void> {
  return persistSessionTokens({
    accessToken: identity.accessToken,
    refreshToken: identity.refreshToken,
    tenantKey: identity.tenantId,
    apiBaseUrl: identity.apiBaseUrl,
    sessionMetaRaw: serializeSessionMeta(identity),
  });
}

/** The same for tokens that have just come from the server; the screens learn of them too. */
export async function adoptNewTokens(identity: SessionIdentity): Promise<void> {
  learnServerTime(identity.accessToken);
  await persistIdentity(identity);
  void keepServerTime();
  mirrorAccessToken(identity.accessToken);
}

/** Tokens that were stored without an identity get one; a refresh token alone is enough. */
export async function ensureIdentity(): Promise<void> {
  const deviceId = await getNativeDeviceId().catch(() => null);
  // No `await` between this check and the creation below: a refresh may be creating an identity too.
  if (getSessionIdentity()) return;
  const { accessToken, refreshToken, tenantKey, apiBaseUrl } = getPersistedMemoryTokens();
  if (!accessToken && !refreshToken) return;
  const binding = resolveTenantBinding({ tenantKey, apiBaseUrl });
  const identity = createSessionIdentity({
    accessToken: accessToken ?? '',
    refreshToken,
    tenantId: binding.tenantKey,
    apiBaseUrl: binding.apiBaseUrl,
    deviceId,
  });
  await persistIdentity(identity);
}
