import type { Back } from './types';

const listeners: (() => boolean)[] = [];

/** The Escape key is a browser's Back button. An open modal takes the key for itself, as it does on a device. */
window.addEventListener('keyup', (event) => {
  if (event.key !== 'Escape') return;
  for (const listener of [...listeners].reverse()) if (listener()) return;
});

export const back: Back = {
  onBack(listener) {
    const registration = () => listener();
    listeners.push(registration);
    return () => {
      const at = listeners.indexOf(registration);
      if (at >= 0) listeners.splice(at, 1);
    };
  },
};
