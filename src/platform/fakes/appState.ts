/*
 * Answers the app's state from one sandbox key, active by default, and tells subscribers when that
 * key is set.
 */
import { sandbox } from '../sandbox';
import type { AppStateModule, AppStateName } from '../types';

/** `sandbox.set('appState.current', 'background')` sends the app away. */
export const appState: AppStateModule = {
  current: () => sandbox.read<AppStateName>('appState.current', 'active'),
  subscribe: (listener) => sandbox.watch<AppStateName>('appState.current', listener),
};
