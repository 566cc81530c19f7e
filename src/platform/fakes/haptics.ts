/*
 * Notes each haptic request with its arguments, so that tests can check feedback without a device
 * that vibrates.
 */
import { sandbox } from '../sandbox';
import type { Haptics } from '../types';

export const haptics: Haptics = {
  impact: (strength) => sandbox.record('haptics.impact', strength),
  notify: (kind) => sandbox.record('haptics.notify', kind),
  selection: () => sandbox.record('haptics.selection'),
  vibrate: (patternMs) => sandbox.record('haptics.vibrate', patternMs),
};
