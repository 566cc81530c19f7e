import type { NavigatorScreenParams, RouteProp } from '@react-navigation/native';
import type { MenuItem } from '@/domain/menu/types';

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

/** The tabs along the bottom, in their order. */
export type MainTabParamList = {
  Billing: undefined;
  Orders: undefined;
  Reports: undefined;
  Settings: undefined;
};

export type AppStackParamList = {
  /** The tabs. A screen returns to them with `navigate('Main', { screen }, { pop: true })`; else it opens a second set. */
  Main: NavigatorScreenParams<MainTabParamList> | undefined;

  Diagnostics: undefined;
  PendingSync: undefined;
  SecuritySettings: undefined;
  Profile: undefined;
  UpiLocationSettings: undefined;
  BillingPrintingSettings: undefined;
  ReceiptPreview: undefined;
  NotificationSettings: undefined;
  HelpContact: undefined;
  DeleteAccount: undefined;
  PrivacyPolicy: undefined;
  TermsOfService: undefined;
  CrewManagement: undefined;
  ReviewsManagement: undefined;

  MenuManage: undefined;
  CategoryManage: undefined;
  /** Without an item it makes a new one. */
  EditItem: { item?: MenuItem } | undefined;

  OnlineOrdering: undefined;
  DeliverySettings: undefined;
  OnlineOrdersDashboard: undefined;
  Notifications: undefined;
  PreordersList: undefined;

  CrmDashboard: undefined;
  /** Any other segment shows all customers. */
  CrmCustomers: { segment?: 'repeat' | 'inactive90' | 'vip' | 'highSpend' | 'new30' } | undefined;
  CrmAddCustomer: undefined;
  CrmCustomerDetail: {
    customerId: string;
    tab?: 'overview' | 'orders' | 'timeline' | 'notes' | 'profile';
  };

  InventoryHub: undefined;
  RawMaterialDetail: { materialId: string };
  /** Without an id it makes a new ingredient; `material` is the record as it was shown last. */
  RawMaterialForm: { materialId?: string; material?: object } | undefined;
  InventorySettings: undefined;
  InventoryMastersHub: undefined;
  InventoryMasterList: { masterType: string };
  /** Without an id it makes a new record. */
  InventoryMasterForm: { masterType: string; masterId?: string };
  InventoryMasterHsn: undefined;
  MasterLibrary: undefined;
  MasterLibraryBrowse: undefined;
  MasterLibraryLink: undefined;
  MenuRecipeList: undefined;
  MenuItemRecipe: { menuItemId: string; menuItemName: string; menuItemPrice: number };

  PurchaseOrders: undefined;
  PurchaseOrderForm: undefined;
  PurchaseOrderDetail: { purchaseOrderId: string };
  PurchaseOrderReceive: { purchaseOrderId: string; mode?: 'stock' | 'bill' };
  PurchaseEntry: undefined;
  /** With an order it begins with what was ordered. */
  PurchaseEntryForm: { purchaseOrderId?: string } | undefined;
  PurchaseEntryDetail: { purchaseEntryId: string };
  VendorList: undefined;
  /** Without an id it makes a new vendor. */
  VendorForm: { vendorId?: string } | undefined;
  WastageList: undefined;
  WastageForm: undefined;
};

export type AppRoute = keyof AppStackParamList;
export type MainTab = keyof MainTabParamList;

/** What `useRoute` gives in the screen of this name. */
export type ScreenRoute<Name extends AppRoute> = RouteProp<AppStackParamList, Name>;

declare global {
  namespace ReactNavigation {
    interface RootParamList extends AppStackParamList {}
  }
}
