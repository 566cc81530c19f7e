/*
 * Maps each route with a header to a function that gives its title. The functions take the
 * translation table and the route's parameters when they are called, so a title can follow the
 * language and what the screen was opened for. Fixed English names go through `always`, which
 * ignores both. The mapped type demands an entry for every `HeaderRoute`, so a new route doesn't
 * compile without a title.
 */
import type { TranslationTable } from '@/i18n';
import type { AppRoute, AppStackParamList } from '@/screens/routes';

/** All but the tabs have a header. */
export type HeaderRoute = Exclude<AppRoute, 'Main'>;

/**
 * Ties the parameters to the route's name, so a title can read only what its own screen is opened
 * with.
 */
type Title<Name extends HeaderRoute> = (t: TranslationTable, params: AppStackParamList[Name]) => string;

/** Some screens have an English name in every language. */
const always = (title: string) => () => title;

/** What stands in the header of each screen. */
export const screenTitles: { [Name in HeaderRoute]: Title<Name> } = {
  Diagnostics: (t) => t.deviceQueue,
  PendingSync: (t) => t.pendingSyncTitle,
  SecuritySettings: always('Security & App Lock'),
  Profile: (t) => t.profile,
  UpiLocationSettings: always('UPI & Location'),
  BillingPrintingSettings: (t) => t.printingBilling,
  ReceiptPreview: always('Receipt Preview'),
  NotificationSettings: always('Notification Settings'),
  MenuManage: (t) => t.menu,
  // `||` rather than `??`, so an empty translation also falls back to the general word.
  CategoryManage: (t) => t.mastersCategoryTitle || t.category,
  EditItem: (t) => t.editItem,
  HelpContact: (t) => t.helpContact,
  DeleteAccount: (t) => t.deleteAccountTitle,
  PrivacyPolicy: (t) => t.privacyPolicy,
  TermsOfService: (t) => t.termsOfServiceTitle,
  OnlineOrdering: always('Online Ordering'),
  DeliverySettings: always('Delivery Settings'),
  OnlineOrdersDashboard: always('Online Orders'),
  CrewManagement: always('Crew Management'),
  ReviewsManagement: always('Reviews'),
  Notifications: always('Notifications'),
  PreordersList: (t) => t.preordersListTitle,
  CrmDashboard: always('CRM'),
  CrmCustomers: always('Customers'),
  CrmAddCustomer: always('Add customer'),
  CrmCustomerDetail: always('Customer'),
  InventoryHub: (t) => t.inventoryHubTitle,
  // Shares the title of the hub; the header doesn't name the material.
  RawMaterialDetail: (t) => t.inventoryHubTitle,
  // One form both adds and edits. Without parameters, or with an empty `materialId`, it is titled
  // as adding; with `{ materialId: 'm1' }` as editing.
  RawMaterialForm: (t, params) => (params?.materialId ? t.inventoryEditIngredient : t.inventoryAddIngredient),
  PurchaseOrders: (t) => t.navPurchaseOrders,
  PurchaseOrderForm: (t) => t.poCreateTitle,
  PurchaseOrderDetail: (t) => t.poDetailTitle,
  PurchaseOrderReceive: (t) => t.poReceiveRecordTitle,
  PurchaseEntry: (t) => t.navPurchaseEntry,
  PurchaseEntryForm: (t) => t.peCreateTitle,
  PurchaseEntryDetail: (t) => t.peDetailTitle,
  VendorList: (t) => t.navVendors,
  // Works like the ingredient form: `vendorId` decides between editing and adding.
  VendorForm: (t, params) => (params?.vendorId ? t.vendorEditTitle : t.vendorAddTitle),
  WastageList: (t) => t.navWastage,
  WastageForm: (t) => t.wastageRecordTitle,
  InventorySettings: (t) => t.navInventorySettings,
  // The hub, the list and the form of the masters share one title, whatever kind of master is
  // open. HSN has its own.
  InventoryMastersHub: (t) => t.navInventoryMasters,
  InventoryMasterList: (t) => t.navInventoryMasters,
  InventoryMasterForm: (t) => t.navInventoryMasters,
  InventoryMasterHsn: (t) => t.mastersHsnTitle,
  MasterLibrary: (t) => t.masterLibraryTitle,
  MasterLibraryBrowse: (t) => t.masterLibraryBrowseTitle,
  MasterLibraryLink: (t) => t.masterLibraryLinkTitle,
  MenuRecipeList: (t) => t.navMenuRecipes,
  MenuItemRecipe: (t) => t.recipeScreenTitle,
};
