/*
 * Narrows React Native's app states to the app's own names, for a single reading and for changes
 * alike.
 */
import { AppState, type AppStateStatus } from 'react-native';
import type { AppStateModule, AppStateName } from './types';

/**
 * Whatever is neither active nor inactive, such as `unknown`, counts as background.
 */
const toName = (status: AppStateStatus): AppStateName =>
  status === 'active' || status === 'inactive' ? status : 'background';

export const appState: AppStateModule = {
  current: () => toName(AppState.currentState),
  subscribe(listener) {
    const subscription = AppState.addEventListener('change', (status) => listener(toName(status)));
    return () => subscription.remove();
  },
};
