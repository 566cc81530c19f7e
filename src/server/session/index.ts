export { AuthSessionManager } from './AuthSessionManager';
export {
  type AccountStamp,
  currentAccountStamp,
  isSameAccount,
  isSameRestaurant,
} from './accountStamp';
export { bindAuthConsumers } from './authConsumers';
export { onAuthEvent, subscribeAuthEvents } from './authEvents';
export { runWhenBackgroundAllowed } from './backgroundCoordinator';
export type {
  AuthEvent,
  AuthEventType,
  AuthSessionSnapshot,
  AuthSessionState,
  RefreshOutcome,
  RefreshResult,
} from './types';
