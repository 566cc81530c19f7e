/*
 * Notes location requests and answers from the sandbox: permission is granted and the position
 * fixed unless a test sets them otherwise.
 */
import { sandbox } from '../sandbox';
import type { LocationModule } from '../types';

export const location: LocationModule = {
  async requestForeground() {
    sandbox.record('location.requestForeground');
    return sandbox.read('location.requestForeground', true);
  },
  async current(accuracy) {
    sandbox.record('location.current', accuracy);
    return sandbox.read('location.current', { latitude: 19.076, longitude: 72.8777 });
  },
};
