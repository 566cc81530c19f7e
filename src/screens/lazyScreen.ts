import { type ComponentType, lazy } from 'react';
import { schedule } from '@/platform/schedule';

const loaders: (() => Promise<unknown>)[] = [];

/** A screen whose module is loaded when it is first drawn, if it isn't there by then. */
export function lazyScreen<Props extends object>(
  load: () => Promise<ComponentType<Props>>,
): ComponentType<Props> {
  loaders.push(load);
  return lazy(async () => ({ default: await load() })) as ComponentType<Props>;
}

const START_IS_OVER_MS = 5000;

/**
 * Loads the screens one after another while the app has nothing to do. Each then opens at once, in a browser also
 * without a network. Returns what ends it.
 */
export function preloadScreens(): () => void {
  let stopped = false;
  const next = ([load, ...rest]: typeof loaders) => {
    if (!load || stopped) return;
    schedule.afterInteractions(async () => {
      // A screen that can't be loaded now is asked for again when it is opened.
      await load().catch(() => undefined);
      next(rest);
    });
  };
  const timer = setTimeout(next, START_IS_OVER_MS, loaders);
  return () => {
    stopped = true;
    clearTimeout(timer);
  };
}
