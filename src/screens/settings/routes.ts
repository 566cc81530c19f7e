/*
 * Maps the names of the settings screens to their titles and loaders. Each loader imports its
 * module inside a function, so this table can be read without loading the screens. Titles are
 * functions of the text table, so they follow the language; `always` gives one that stays the
 * same.
 */
import { always, type Routes } from '@/screens/areaRoutes';
import { lazyScreen } from '@/screens/lazyScreen';
import { isRestaurantOwner } from '@/server/session/roles';

export type SettingsRoutes = {
  Diagnostics: undefined;
  PendingSync: undefined;
  Profile: undefined;
  UpiLocationSettings: undefined;
  HelpContact: undefined;
  DeleteAccount: undefined;
};

/**
 * `UpiLocationSettings` alone has a gate here. Its row in the settings list carries no `isFor`, so
 * hiding it from people who aren't owners rests on `mayOpen`.
 */
export const settingsRoutes: Routes<SettingsRoutes> = {
  Diagnostics: {
    title: (t) => t.deviceQueue,
    screen: lazyScreen(
      async () => (await import('./diagnostics/KotPrinterDiagnosticsScreen')).KotPrinterDiagnosticsScreen,
    ),
  },
  PendingSync: {
    title: (t) => t.pendingSyncTitle,
    screen: lazyScreen(async () => (await import('./sync/PendingSyncScreen')).PendingSyncScreen),
  },
  Profile: {
    title: (t) => t.profile,
    screen: lazyScreen(async () => (await import('./profile/ProfileScreen')).ProfileScreen),
  },
  UpiLocationSettings: {
    title: always('UPI & Location'),
    screen: lazyScreen(
      async () => (await import('./profile/UpiLocationSettingsScreen')).UpiLocationSettingsScreen,
    ),
    gate: { allows: isRestaurantOwner, title: always('UPI & Location') },
  },
  HelpContact: {
    title: (t) => t.helpContact,
    screen: lazyScreen(async () => (await import('./help/HelpContactScreen')).HelpContactScreen),
  },
  DeleteAccount: {
    title: (t) => t.deleteAccountTitle,
    screen: lazyScreen(async () => (await import('./profile/DeleteAccountScreen')).DeleteAccountScreen),
  },
};
