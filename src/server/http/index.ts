export {
  configureApiBaseURL,
  getApiBaseURL,
  getDefaultApiBaseUrl,
  getTenantRegistryBaseUrl,
  isMultitenantModeEnabled,
  normalizeApiBaseUrl,
} from './baseUrl';
export { apiClient } from './client';
export {
  AuthSessionEndedError,
  AuthTransientError,
  describeError,
  getAuthErrorCode,
  getHttpStatus,
  getServerMessage,
  isAuthHttpError,
  isAuthSessionEndedError,
  isAuthTransientError,
  isHttp401,
  isOfflineQueuedError,
  OFFLINE_QUEUED_TEXT,
  OfflineQueuedError,
  sanitizeUserFacingError,
} from './errors';
export { idempotencyHeadersForKey } from './idempotency';
export { resolveRemoteMediaUri } from './mediaUrl';
export { apiPath } from './path';
export { extractIdempotencyReplayHeaders } from './requestIds';
export { ensureAccessTokenFresh, forceRefreshAccessToken, withPosAuthRetry } from './sessionStep';
