import { always, type Routes } from '@/screens/areaRoutes';

export type SettingsRoutes = {
  Diagnostics: undefined;
  PendingSync: undefined;
  Profile: undefined;
  UpiLocationSettings: undefined;
  HelpContact: undefined;
  DeleteAccount: undefined;
};

export const settingsRoutes: Routes<SettingsRoutes> = {
  Diagnostics: { title: (t) => t.deviceQueue },
  PendingSync: { title: (t) => t.pendingSyncTitle },
  Profile: { title: (t) => t.profile },
  UpiLocationSettings: { title: always('UPI & Location') },
  HelpContact: { title: (t) => t.helpContact },
  DeleteAccount: { title: (t) => t.deleteAccountTitle },
};
