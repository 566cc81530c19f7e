import { type ComponentType, useEffect, useState } from 'react';
import { RetryState } from '@/components/RetryState';
import { useTranslation } from '@/i18n';
import { schedule } from '@/platform/schedule';

const loaders: (() => Promise<unknown>)[] = [];

interface Module<Props> {
  /** Missing until it is loaded. */
  Screen?: ComponentType<Props>;
  load(): Promise<void>;
}

/**
 * A screen whose module is loaded when it is first drawn, if it isn't there by then. In a browser that can fail, and be
 * tried again: `React.lazy` would keep the failure until the page is loaded anew.
 */
export function lazyScreen<Props extends object>(
  load: () => Promise<ComponentType<Props>>,
): ComponentType<Props> {
  const module: Module<Props> = {
    async load() {
      module.Screen ??= await load();
    },
  };
  loaders.push(module.load);
  return (props) => <LoadedScreen module={module} props={props} />;
}

function LoadedScreen<Props extends object>({ module, props }: { module: Module<Props>; props: Props }) {
  const { t } = useTranslation();
  const [Screen, setScreen] = useState(() => module.Screen);
  const [isFailed, setFailed] = useState(false);
  useEffect(() => {
    if (Screen || isFailed) return;
    module.load().then(
      () => setScreen(() => module.Screen),
      () => setFailed(true),
    );
  }, [module, Screen, isFailed]);

  if (isFailed) return <RetryState title={t.loadFailed} onRetry={() => setFailed(false)} />;
  return Screen ? <Screen {...props} /> : null;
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
