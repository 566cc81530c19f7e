import type { ComponentType } from 'react';
import type { TranslationTable } from '@/i18n';
import type { AuthUser } from '@/server/session/user';

type Params = object | undefined;

/** Decides who may open a screen. For others the screen isn't mounted, so none of its queries run. */
export interface Gate {
  /** `isAdminUser`, for instance. */
  allows: (user: AuthUser | null) => boolean;
  /** Shown to users who may not: the screen's name, or a whole sentence that says who may. */
  title: (t: TranslationTable) => string;
}

export interface RouteOf<Given extends Params = Params> {
  /** The title in the screen's header. */
  title: (t: TranslationTable, params: Given) => string;
  screen: ComponentType;
  /** Without a gate everybody may open the screen. */
  gate?: Gate;
}

/**
 * The screens of an area. `lazyScreen` is for those that the first page doesn't need: with `import()` they get a file
 * of their own in the browser. On Android everything is in one file, but the module runs only when it is needed.
 */
export type Routes<Given extends { [Name in keyof Given]: Params }> = {
  [Name in keyof Given]: RouteOf<Given[Name]>;
};

/** For screens that have an English name in every language. */
export const always = (title: string) => () => title;
