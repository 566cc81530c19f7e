/*
 * Notes what would be spoken or stopped, without making a sound.
 */
import { sandbox } from '../sandbox';
import type { Speech } from '../types';

export const speech: Speech = {
  speak: (text, options) => sandbox.record('speech.speak', text, options),
  stop: () => sandbox.record('speech.stop'),
};
