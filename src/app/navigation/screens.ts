import { appLockRoutes } from '@/screens/appLock/routes';
import type { RouteOf } from '@/screens/areaRoutes';
import { crewRoutes } from '@/screens/crew/routes';
import { customersRoutes } from '@/screens/customers/routes';
import { inventoryRoutes } from '@/screens/inventory/routes';
import { legalRoutes } from '@/screens/legal/routes';
import { menuRoutes } from '@/screens/menu/routes';
import { notificationsRoutes } from '@/screens/notifications/routes';
import { onlineOrdersRoutes } from '@/screens/onlineOrders/routes';
import { preordersRoutes } from '@/screens/preorders/routes';
import { printingRoutes } from '@/screens/printing/routes';
import { procurementRoutes } from '@/screens/procurement/routes';
import { reviewsRoutes } from '@/screens/reviews/routes';
import type { AppRoute } from '@/screens/routes';
import { settingsRoutes } from '@/screens/settings/routes';

/** All but the tabs have a header. */
export type HeaderRoute = Exclude<AppRoute, 'Main'>;

/** The screens that open above the tabs, from every area. */
export const screens = {
  ...settingsRoutes,
  ...appLockRoutes,
  ...printingRoutes,
  ...notificationsRoutes,
  ...legalRoutes,
  ...crewRoutes,
  ...reviewsRoutes,
  ...menuRoutes,
  ...onlineOrdersRoutes,
  ...preordersRoutes,
  ...customersRoutes,
  ...inventoryRoutes,
  ...procurementRoutes,
} as Record<HeaderRoute, RouteOf>;
