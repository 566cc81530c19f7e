import type { ComponentType } from 'react';
import type { TranslationTable } from '@/i18n';

type Params = object | undefined;

export interface RouteOf<Given extends Params = Params> {
  /** What stands in the header. */
  title: (t: TranslationTable, params: Given) => string;
  /** Without one the route shows its title and a way back. */
  screen?: ComponentType;
}

/**
 * The screens of an area. One that isn't part of the first load comes from `lazyScreen`: `import()` cuts it out of the
 * browser's bundle, and on Android, where the bundle is one file, it runs when it is needed.
 */
export type Routes<Given extends { [Name in keyof Given]: Params }> = {
  [Name in keyof Given]: RouteOf<Given[Name]>;
};

/** Some screens have an English name in every language. */
export const always = (title: string) => () => title;
