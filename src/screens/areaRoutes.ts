import type { ComponentType } from 'react';
import type { TranslationTable } from '@/i18n';
import type { AuthUser } from '@/server/session/user';

type Params = object | undefined;

/** Who may open a screen. To others it isn't there at all, so none of its queries run. */
export interface Gate {
  /** `isAdminUser` and its like. */
  allows: (user: AuthUser | null) => boolean;
  /** For those who mayn't: the screen's name, or a whole sentence on who may. */
  title: (t: TranslationTable) => string;
}

export interface RouteOf<Given extends Params = Params> {
  /** What stands in the header. */
  title: (t: TranslationTable, params: Given) => string;
  screen: ComponentType;
  /** Without one the screen is for everybody. */
  gate?: Gate;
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
