import { sandbox } from './sandbox';
import type { Crash } from './types';

let started = false;

/** Records only: the reporting library would more than double what a browser has to load. */
export const crash: Crash = {
  start(settings) {
    sandbox.record('crash.start', settings);
    started = settings.key !== '';
  },
  enabled: () => sandbox.read('crash.enabled', started),
  exception: (error, context) => sandbox.record('crash.exception', error, context),
  message: (text, options) => sandbox.record('crash.message', text, options),
};
