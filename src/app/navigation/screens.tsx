import type { NativeStackScreenProps } from '@react-navigation/native-stack';
import type { ComponentType } from 'react';
import { lazyScreen } from '@/screens/lazyScreen';
import { PrivacyPolicyScreen } from '@/screens/legal/PrivacyPolicyScreen';
import { TermsOfServiceScreen } from '@/screens/legal/TermsOfServiceScreen';
import type { AppStackParamList } from '@/screens/routes';
import type { HeaderRoute } from './screenTitles';

/*
 * Where the screens come from. Each is a module of its own that isn't part of the first load: `import()` cuts it out of
 * the browser's bundle, and on Android, where the bundle is one file, it runs when it is needed. To add a screen, take
 * its name off the list below and give it a line like the others:
 *
 *   Profile: lazyScreen(async () => (await import('@/screens/profile/ProfileScreen')).ProfileScreen),
 */

/** Routes whose screens aren't there yet. Each shows its title and a way back. */
const missingScreens = [
  'Diagnostics',
  'PendingSync',
  'Profile',
  'UpiLocationSettings',
  'BillingPrintingSettings',
  'ReceiptPreview',
  'NotificationSettings',
  'MenuManage',
  'CategoryManage',
  'EditItem',
  'HelpContact',
  'DeleteAccount',
  'OnlineOrdering',
  'DeliverySettings',
  'OnlineOrdersDashboard',
  'CrewManagement',
  'ReviewsManagement',
  'Notifications',
  'PreordersList',
  'CrmDashboard',
  'CrmCustomers',
  'CrmAddCustomer',
  'CrmCustomerDetail',
  'InventoryHub',
  'RawMaterialDetail',
  'RawMaterialForm',
  'PurchaseOrders',
  'PurchaseOrderForm',
  'PurchaseOrderDetail',
  'PurchaseOrderReceive',
  'PurchaseEntry',
  'PurchaseEntryForm',
  'PurchaseEntryDetail',
  'VendorList',
  'VendorForm',
  'WastageList',
  'WastageForm',
  'InventorySettings',
  'InventoryMastersHub',
  'InventoryMasterList',
  'InventoryMasterForm',
  'InventoryMasterHsn',
  'MasterLibrary',
  'MasterLibraryBrowse',
  'MasterLibraryLink',
  'MenuRecipeList',
  'MenuItemRecipe',
] as const satisfies readonly HeaderRoute[];

type PresentRoute = Exclude<HeaderRoute, (typeof missingScreens)[number]>;

export const screens: {
  [Name in PresentRoute]: ComponentType<NativeStackScreenProps<AppStackParamList, Name>>;
} = {
  SecuritySettings: lazyScreen(
    async () => (await import('@/screens/appLock/SecuritySettingsScreen')).SecuritySettingsScreen,
  ),
  // The sign-in screen needs them too.
  PrivacyPolicy: PrivacyPolicyScreen,
  TermsOfService: TermsOfServiceScreen,
};
