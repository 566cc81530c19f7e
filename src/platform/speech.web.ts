/*
 * Records each request in the sandbox before acting on it, and stays silent where the browser has
 * no speech synthesis.
 */
import * as Device from 'expo-speech';
import { sandbox } from './sandbox';
import type { Speech } from './types';

export const speech: Speech = {
  speak(text, options) {
    sandbox.record('speech.speak', text, options);
    if ('speechSynthesis' in window) Device.speak(text, options);
  },
  stop() {
    sandbox.record('speech.stop');
    if ('speechSynthesis' in window) window.speechSynthesis.cancel();
  },
};
