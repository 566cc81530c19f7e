/*
 * Notes the calls that keep, fade and hide the splash screen, so tests can check them.
 */
import { sandbox } from '../sandbox';
import type { Splash } from '../types';

export const splash: Splash = {
  keep: () => sandbox.record('splash.keep'),
  setFade: (durationMs) => sandbox.record('splash.setFade', durationMs),
  hide: () => sandbox.record('splash.hide'),
};
