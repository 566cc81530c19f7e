import { always, type Routes } from '@/screens/areaRoutes';
import { lazyScreen } from '@/screens/lazyScreen';
import { isAdminUser } from '@/server/session/roles';

export type OnlineOrdersRoutes = {
  OnlineOrdersDashboard: undefined;
  OnlineOrdering: undefined;
  DeliverySettings: undefined;
};

export const onlineOrdersRoutes: Routes<OnlineOrdersRoutes> = {
  OnlineOrdersDashboard: {
    title: always('Online Orders'),
    screen: lazyScreen(
      async () => (await import('./dashboard/OnlineOrdersDashboardScreen')).OnlineOrdersDashboardScreen,
    ),
  },
  OnlineOrdering: {
    title: always('Online Ordering'),
    screen: lazyScreen(async () => (await import('./store/OnlineOrderingScreen')).OnlineOrderingScreen),
  },
  DeliverySettings: {
    title: always('Delivery Settings'),
    screen: lazyScreen(
      async () => (await import('./delivery/DeliverySettingsScreen')).DeliverySettingsScreen,
    ),
    gate: { allows: isAdminUser, title: always('Delivery Settings') },
  },
};
