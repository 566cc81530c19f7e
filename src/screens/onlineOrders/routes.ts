import { always, type Routes } from '@/screens/areaRoutes';

export type OnlineOrdersRoutes = {
  OnlineOrdersDashboard: undefined;
  OnlineOrdering: undefined;
  DeliverySettings: undefined;
};

export const onlineOrdersRoutes: Routes<OnlineOrdersRoutes> = {
  OnlineOrdersDashboard: { title: always('Online Orders') },
  OnlineOrdering: { title: always('Online Ordering') },
  DeliverySettings: { title: always('Delivery Settings') },
};
