export { appAPI } from './app';
export { authAPI } from './auth';
export {
  configureApiBaseURL,
  getApiBaseURL,
  getDefaultApiBaseUrl,
  getTenantRegistryBaseUrl,
  isMultitenantModeEnabled,
  normalizeApiBaseUrl,
} from './baseUrl';
export { businessDayAPI } from './businessDay';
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
export { holdOrderAPI } from './holdOrders';
export { idempotencyHeadersForKey } from './idempotency';
export { kitchenAPI } from './kitchen';
export { resolveRemoteMediaUri } from './mediaUrl';
export { menuAPI } from './menu';
export { type OrderStatusOptions, type OrderWriteOptions, orderAPI } from './orders';
export { apiPath } from './path';
export { reportAPI } from './reports';
export { extractIdempotencyReplayHeaders } from './requestIds';
export { ensureAccessTokenFresh, forceRefreshAccessToken, withPosAuthRetry } from './sessionStep';
export { tableAPI } from './tables';
