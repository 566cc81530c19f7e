import { type ComponentType, useEffect, useState } from 'react';
import { RetryState } from '@/components/RetryState';
import { useTranslation } from '@/i18n';
import { schedule } from '@/platform/schedule';

const loaders: (() => Promise<unknown>)[] = [];

interface Module<Props> {
  /** Undefined until it is loaded. */
  Screen?: ComponentType<Props>;
  load(): Promise<void>;
}

/**
 * A screen whose module is loaded when the screen is first opened, unless `preloadScreens` has done it before. In a
 * browser loading can fail. The user can then try again, which `React.lazy` wouldn't allow: it keeps the failure
 * until the page is reloaded.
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
 * Loads all screens one after another while the app is idle. Then they open at once, and in a browser also without a
 * network. The returned function stops it.
 */
export function preloadScreens(): () => void {
  let stopped = false;
  const next = ([load, ...rest]: typeof loaders) => {
    if (!load || stopped) return;
    schedule.afterInteractions(async () => {
      // If a screen can't be loaded now, it is tried again when it is opened.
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
