import { AppState } from 'react-native';
import { sandbox } from './sandbox';
import type { AppStateModule, AppStateName } from './types';

/** A hidden page is in the background; `sandbox.set('appState.current', 'background')` plays it without hiding the page. */
const current = () =>
  sandbox.read<AppStateName>(
    'appState.current',
    AppState.currentState === 'active' ? 'active' : 'background',
  );

export const appState: AppStateModule = {
  current,
  subscribe(listener) {
    const subscription = AppState.addEventListener('change', () => listener(current()));
    const stop = sandbox.watch<AppStateName>('appState.current', listener);
    return () => {
      subscription.remove();
      stop();
    };
  },
};
