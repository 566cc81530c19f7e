import { getDefaultApiBaseUrl, normalizeApiBaseUrl } from '@/server/http/baseUrl';
import { getSessionIdentity } from './sessionIdentity';
import { logAuthEvent } from './sessionTelemetry';
import { getStoredTenantConfigSync } from './tenantConfig';
import { getPersistedMemoryTokens, type TenantBinding } from './tokenStorage';

/** The server that a session is tied to: the given one, else the one this device is set up for. */
export function resolveTenantBinding(given: Partial<TenantBinding> = {}): TenantBinding {
  if (given.tenantKey || given.apiBaseUrl) {
    return {
      tenantKey: given.tenantKey || null,
      apiBaseUrl: normalizeApiBaseUrl(given.apiBaseUrl) || given.apiBaseUrl || null,
    };
  }
  const config = getStoredTenantConfigSync();
  const apiBaseUrl = normalizeApiBaseUrl(config?.apiBaseUrl) || config?.apiBaseUrl || getDefaultApiBaseUrl();
  return {
    tenantKey: config?.restaurantCode?.toUpperCase() || String(config?.tenantId || apiBaseUrl),
    apiBaseUrl,
  };
}

/** False when the held session belongs to another server or tenant than the one this device is set up for. */
export function isTenantMatching(): boolean {
  const held = getPersistedMemoryTokens();
  if ((!held.accessToken && !held.refreshToken) || !held.apiBaseUrl) return true;

  const live = resolveTenantBinding();
  const stored = normalizeApiBaseUrl(held.apiBaseUrl) || held.apiBaseUrl;
  if (live.apiBaseUrl && stored !== live.apiBaseUrl) {
    logAuthEvent('TENANT_MISMATCH', { stored, live: live.apiBaseUrl, tenantKey: held.tenantKey });
    return false;
  }
  const storedTenant = getSessionIdentity()?.tenantId;
  if (storedTenant && live.tenantKey && storedTenant !== live.tenantKey) {
    logAuthEvent('TENANT_MISMATCH', { storedTenant, liveTenant: live.tenantKey });
    return false;
  }
  return true;
}
