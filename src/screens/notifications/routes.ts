import { always, type Routes } from '@/screens/areaRoutes';

export type NotificationsRoutes = {
  Notifications: undefined;
  NotificationSettings: undefined;
};

export const notificationsRoutes: Routes<NotificationsRoutes> = {
  Notifications: { title: always('Notifications') },
  NotificationSettings: { title: always('Notification Settings') },
};
