export { AuthSessionManager } from './AuthSessionManager';
export {
  type AccountStamp,
  currentAccountStamp,
  isSameAccount,
  isSameRestaurant,
} from './accountStamp';
export { bindAuthConsumers } from './authConsumers';
export { onAuthEvent, subscribeAuthEvents } from './authEvents';
export {
  isBackgroundPaused,
  runWhenBackgroundAllowed,
  waitUntilBackgroundAllowed,
} from './backgroundCoordinator';
export { normalizeAuthUser, restaurantDisplayFromUser } from './normalizeAuthUser';
export { getOrderAuthHeader, setOrderAuthHeaderGetter } from './orderAuthHeader';
export { assertTransition, canTransition, getTransitionHistory } from './stateMachine';
export type {
  AuthEvent,
  AuthEventType,
  AuthSessionSnapshot,
  AuthSessionState,
  RefreshOutcome,
  RefreshResult,
} from './types';
