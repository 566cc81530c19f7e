import chime from '@assets/sounds/new_order.wav';
import { Asset } from 'expo-asset';
import { sandbox } from './sandbox';
import type { Sound } from './types';

export const sound: Sound = {
  playChime() {
    sandbox.record('sound.playChime');
    // A browser refuses sounds until the page was touched.
    new Audio(Asset.fromModule(chime).uri).play().catch(() => {});
  },
};
