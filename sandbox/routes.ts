/*
 * Joins the lists that each area of the sandbox exports into two: the routes of the API and the
 * controls that steer the sandbox itself. Nothing is handled here; the definitions carry their own
 * method, path and handler. A route added to a list that is already spread here needs no change in
 * this place, but a new area needs both its import and its spread. An area can be in both lists,
 * as reviews are: staff use its routes, while a guest's review comes in as a control.
 */
import { accountsControls } from './accounts/controls';
import { registrationRoutes } from './accounts/registration';
import { accountsRoutes } from './accounts/routes';
import { announcementsRoutes } from './announcements/routes';
import { businessDayRoutes } from './businessDay/routes';
import { coreControls } from './core/controls';
import type { ControlDefinition, RouteDefinition } from './core/route';
import { crewRoutes } from './crew/routes';
import { customersRoutes } from './customers/routes';
import { devicesRoutes } from './devices/routes';
import { holdsRoutes } from './holds/routes';
import { libraryRoutes } from './inventory/library';
import { mappingsRoutes } from './inventory/mappings';
import { mastersRoutes } from './inventory/masters';
import { materialsRoutes } from './inventory/materials';
import { menuRoutes } from './menu/routes';
import { notificationsControls, notificationsRoutes } from './notifications/routes';
import { onlineOrdersRoutes } from './onlineOrders/routes';
import { guestControls } from './orders/guests';
import { ordersRoutes } from './orders/routes';
import { printJobsRoutes } from './printJobs/routes';
import { purchaseEntriesRoutes } from './procurement/entries';
import { purchasesRoutes } from './procurement/purchases';
import { vendorsRoutes } from './procurement/vendors';
import { pushControls } from './realtime/push';
import { receiptsRoutes } from './receipts/routes';
import { reportsRoutes } from './reports/routes';
import { onlineOrderingRoutes } from './restaurant/onlineOrdering';
import { restaurantRoutes } from './restaurant/routes';
import { reviewsControls, reviewsRoutes } from './reviews/routes';
import { tablesRoutes } from './tables/routes';

/** Every route of the API. What isn't listed here doesn't exist; what is, goes through all the checks of the core. */
export const routes: RouteDefinition[] = [
  ...accountsRoutes,
  ...registrationRoutes,
  ...restaurantRoutes,
  ...onlineOrderingRoutes,
  ...menuRoutes,
  ...businessDayRoutes,
  ...holdsRoutes,
  ...ordersRoutes,
  ...tablesRoutes,
  ...printJobsRoutes,
  ...onlineOrdersRoutes,
  ...receiptsRoutes,
  ...reviewsRoutes,
  ...customersRoutes,
  ...reportsRoutes,
  ...devicesRoutes,
  ...notificationsRoutes,
  ...announcementsRoutes,
  ...crewRoutes,
  ...materialsRoutes,
  ...mappingsRoutes,
  ...mastersRoutes,
  ...libraryRoutes,
  ...purchasesRoutes,
  ...vendorsRoutes,
  ...purchaseEntriesRoutes,
];

/**
 * Controls are reached under `/__sandbox`, so `/guest/review` answers at
 * `/__sandbox/guest/review`. They keep working while the sandbox plays offline, which is how it
 * can be brought back.
 */
export const controls: ControlDefinition[] = [
  ...coreControls,
  ...accountsControls,
  ...guestControls,
  ...pushControls,
  ...notificationsControls,
  ...reviewsControls,
];
