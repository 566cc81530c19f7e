import type { AuthUser } from '@/server/session/user';
import { appLockRoutes } from './appLock/routes';
import type { RouteOf } from './areaRoutes';
import { crewRoutes } from './crew/routes';
import { customersRoutes } from './customers/routes';
import { inventoryRoutes } from './inventory/routes';
import { legalRoutes } from './legal/routes';
import { menuRoutes } from './menu/routes';
import { notificationsRoutes } from './notifications/routes';
import { onlineOrdersRoutes } from './onlineOrders/routes';
import { preordersRoutes } from './preorders/routes';
import { printingRoutes } from './printing/routes';
import { procurementRoutes } from './procurement/routes';
import { reviewsRoutes } from './reviews/routes';
import type { AppRoute } from './routes';
import { settingsRoutes } from './settings/routes';

/** Every screen has a header, except the tabs. */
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

/** Rows and menus ask this too, and leave out what the user may not open. */
export const mayOpen = (user: AuthUser | null, route: HeaderRoute): boolean =>
  screens[route].gate?.allows(user) ?? true;
