/*
 * Passes errors and messages to Sentry once `start` was given a key. Until then `library` is null
 * and reports are dropped without an error.
 */
import { withoutRequestValues } from './reportedAddresses';
import type { Crash } from './types';

/**
 * A type alone, which is gone at run time and so doesn't load the library.
 */
type Library = typeof import('@sentry/react-native');

let library: Library | null = null;

export const crash: Crash = {
  start({ key, ...settings }) {
    if (!key) return;
    // Required only here: a build without a key doesn't spend start-up time on it.
    library = require('@sentry/react-native') as Library;
    // The caller's settings come last and replace a default of the same name.
    library.init({
      dsn: key,
      enabled: true,
      beforeBreadcrumb: withoutRequestValues,
      beforeSendSpan: withoutRequestValues,
      ...settings,
    });
  },
  enabled: () => library !== null,
  exception(error, context) {
    // The scope ends with this report, so its details don't stick to later ones.
    library?.withScope((scope) => {
      if (context) scope.setContext('details', context);
      library?.captureException(error);
    });
  },
  message(text, { level, tags = {}, contexts = {} }) {
    library?.withScope((scope) => {
      scope.setTags(tags);
      for (const [name, context] of Object.entries(contexts)) scope.setContext(name, context);
      library?.captureMessage(text, level);
    });
  },
};
