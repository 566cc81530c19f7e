import { CommonActions, createNavigationContainerRef } from '@react-navigation/native';
import type { AppRoute, AppStackParamList } from './routes';

/** Lets code outside of screens navigate. */
export const navigationRef = createNavigationContainerRef<AppStackParamList>();

type Params<Name extends AppRoute> = undefined extends AppStackParamList[Name]
  ? [params?: AppStackParamList[Name]]
  : [params: AppStackParamList[Name]];

const RETRIES_MS = [80, 250];

/**
 * Opens a screen from anywhere in the code; if it is open already, goes back to it. Tries again twice, in case the
 * navigator is just being mounted. While nobody is signed in, nothing happens.
 */
export function navigateAppStack<Name extends AppRoute>(name: Name, ...[params]: Params<Name>): true {
  if (!navigateIfReady(name, params)) {
    for (const delayMs of RETRIES_MS) setTimeout(navigateIfReady, delayMs, name, params);
  }
  return true;
}

/** Tries only once. False if the navigator isn't ready. */
export function navigateIfReady(name: AppRoute, params?: object): boolean {
  if (!navigationRef.isReady()) return false;
  try {
    navigationRef.dispatch(CommonActions.navigate(name, params, { pop: true }));
    return true;
  } catch {
    return false; // The screens are just being replaced, at a sign-in or sign-out.
  }
}
