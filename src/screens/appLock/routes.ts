/*
 * Describes the app lock area's one screen: a fixed English title, and a module loaded through
 * `import()`.
 */
import { always, type Routes } from '@/screens/areaRoutes';
import { lazyScreen } from '@/screens/lazyScreen';

export type AppLockRoutes = {
  /**
   * The screen is opened without params.
   */
  SecuritySettings: undefined;
};

export const appLockRoutes: Routes<AppLockRoutes> = {
  SecuritySettings: {
    title: always('Security & App Lock'),
    screen: lazyScreen(async () => (await import('./SecuritySettingsScreen')).SecuritySettingsScreen),
  },
};
