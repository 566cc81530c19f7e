/*
 * Notes when the screen is kept on and when the returned function releases it.
 */
import { sandbox } from '../sandbox';
import type { ScreenLight } from '../types';

export const screenLight: ScreenLight = {
  keepOn() {
    sandbox.record('screenLight.keepOn');
    return () => sandbox.record('screenLight.release');
  },
};
