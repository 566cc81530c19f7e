export { appAPI } from '@/domain/appUpdate/api';
export { businessDayAPI } from '@/domain/businessDay/api';
export { holdOrderAPI } from '@/domain/holds/api';
export { menuAPI } from '@/domain/menu/api';
export { type OrderStatusOptions, type OrderWriteOptions, orderAPI } from '@/domain/orders/api';
export { kitchenAPI } from '@/domain/printers/api';
export { reportAPI } from '@/domain/reports/api';
export { tableAPI } from '@/domain/tables/api';
export { authAPI } from '@/server/session/api';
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
