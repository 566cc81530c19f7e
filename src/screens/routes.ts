import type { NavigatorScreenParams, RouteProp } from '@react-navigation/native';
import type { AppLockRoutes } from './appLock/routes';
import type { CrewRoutes } from './crew/routes';
import type { CustomersRoutes } from './customers/routes';
import type { InventoryRoutes } from './inventory/routes';
import type { LegalRoutes } from './legal/routes';
import type { MenuRoutes } from './menu/routes';
import type { NotificationsRoutes } from './notifications/routes';
import type { OnlineOrdersRoutes } from './onlineOrders/routes';
import type { PreordersRoutes } from './preorders/routes';
import type { PrintingRoutes } from './printing/routes';
import type { ProcurementRoutes } from './procurement/routes';
import type { ReviewsRoutes } from './reviews/routes';
import type { SettingsRoutes } from './settings/routes';

/*
 * The names by which screens, menus, toasts and announcements open a screen, each with its parameters. A screen takes
 * its own from `useRoute<ScreenRoute<'EditItem'>>()`; `useNavigation()` knows all names without a type argument.
 */

/** The screens of somebody who isn't signed in. */
export type AuthStackParamList = {
  Login: { registrationSuccess?: boolean; reviewMessage?: string } | undefined;
  Signup: undefined;
  PrivacyPolicy: undefined;
  TermsOfService: undefined;
};

/** The tabs at the bottom, in this order. */
export type MainTabParamList = {
  Billing: undefined;
  Orders: undefined;
  Reports: undefined;
  Settings: undefined;
};

export type AppStackParamList = {
  /** To return to the tabs: `navigate('Main', { screen }, { pop: true })`. Without `pop` a second set of tabs opens. */
  Main: NavigatorScreenParams<MainTabParamList> | undefined;
} & AppLockRoutes &
  CrewRoutes &
  CustomersRoutes &
  InventoryRoutes &
  LegalRoutes &
  MenuRoutes &
  NotificationsRoutes &
  OnlineOrdersRoutes &
  PreordersRoutes &
  PrintingRoutes &
  ProcurementRoutes &
  ReviewsRoutes &
  SettingsRoutes;

export type AppRoute = keyof AppStackParamList;
export type MainTab = keyof MainTabParamList;

/** What `useRoute` gives in the screen of this name. */
export type ScreenRoute<Name extends AppRoute> = RouteProp<AppStackParamList, Name>;

declare global {
  namespace ReactNavigation {
    interface RootParamList extends AppStackParamList {}
  }
}
