import * as Device from 'expo-speech';
import type { Speech } from './types';

export const speech: Speech = {
  speak: (text, options) => Device.speak(text, options),
  // A device without a speech engine has nothing to stop.
  stop: () => void Device.stop().catch(() => {}),
};
