import { appInfo } from '@/platform/appInfo';

/** Trimmed, without trailing slashes and ending in "/api"; '' when nothing is left. */
export function normalizeApiBaseUrl(value: unknown): string {
  const base = typeof value === 'string' ? value.trim().replace(/\/+$/, '') : '';
  return !base || base.endsWith('/api') ? base : `${base}/api`;
}

export function getDefaultApiBaseUrl(): string {
  return normalizeApiBaseUrl(appInfo.apiUrl);
}

/** Where restaurant codes are looked up in multi-tenant mode. */
export function getTenantRegistryBaseUrl(): string {
  return getDefaultApiBaseUrl();
}

/** Sign-in by restaurant code: off in this build. */
export function isMultitenantModeEnabled(): boolean {
  return false;
}

let apiBaseUrl = getDefaultApiBaseUrl();

export function getApiBaseURL(): string {
  return apiBaseUrl;
}

/** The server for all later requests. An empty address changes nothing. */
export function configureApiBaseURL(value: unknown): void {
  apiBaseUrl = normalizeApiBaseUrl(value) || apiBaseUrl;
}
