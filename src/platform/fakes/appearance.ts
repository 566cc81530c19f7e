/*
 * Reports a light system scheme unless a test sets another, and only notes `forceLight`.
 */
import { sandbox } from '../sandbox';
import type { AppearanceModule } from '../types';

export const appearance: AppearanceModule = {
  systemScheme: () => sandbox.read<'light' | 'dark'>('appearance.systemScheme', 'light'),
  forceLight: () => sandbox.record('appearance.forceLight'),
};
