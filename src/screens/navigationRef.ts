import { CommonActions, createNavigationContainerRef } from '@react-navigation/native';
import type { AppRoute, AppStackParamList } from './routes';

/** The app's one navigation container, for code outside screens. */
export const navigationRef = createNavigationContainerRef<AppStackParamList>();

type Params<Name extends AppRoute> = undefined extends AppStackParamList[Name]
  ? [params?: AppStackParamList[Name]]
  : [params: AppStackParamList[Name]];

const RETRIES_MS = [80, 250];

/**
 * Opens a screen of the signed-in app from anywhere; one that is open already comes back to the front. A container that
 * is only just being mounted gets two more tries. While nobody is signed in there is nothing to open, and nothing
 * happens.
 */
export function navigateAppStack<Name extends AppRoute>(name: Name, ...[params]: Params<Name>): true {
  if (!navigateIfReady(name, params)) {
    for (const delayMs of RETRIES_MS) setTimeout(navigateIfReady, delayMs, name, params);
  }
  return true;
}

/** The same without further tries; false when the container isn't there. */
export function navigateIfReady(name: AppRoute, params?: object): boolean {
  if (!navigationRef.isReady()) return false;
  try {
    navigationRef.dispatch(CommonActions.navigate(name, params, { pop: true }));
    return true;
  } catch {
    return false; // The tree is just being exchanged.
  }
}
