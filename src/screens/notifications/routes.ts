/*
 * Declares the two notification screens with their fixed titles; each screen's module is imported
 * lazily, through a function that picks out its named export.
 */
import { always, type Routes } from '@/screens/areaRoutes';
import { lazyScreen } from '@/screens/lazyScreen';

/**
 * `undefined` means that a screen takes no parameters, so it can be opened by name alone.
 */
export type NotificationsRoutes = {
  Notifications: undefined;
  NotificationSettings: undefined;
};

export const notificationsRoutes: Routes<NotificationsRoutes> = {
  Notifications: {
    title: always('Notifications'),
    screen: lazyScreen(async () => (await import('./NotificationsScreen')).NotificationsScreen),
  },
  NotificationSettings: {
    title: always('Notification Settings'),
    screen: lazyScreen(async () => (await import('./NotificationSettingsScreen')).NotificationSettingsScreen),
  },
};
