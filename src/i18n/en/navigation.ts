/**
 * English texts for the menus, the tabs, a screen that can't be opened and a start that hangs.
 * `navigationErrorBody` names the ☰ menu and Billing, so it has to change along with `tabBilling`.
 */
export const navigationEn = {
  navigationErrorTitle: 'Navigation',
  navigationErrorBody:
    'Could not open this screen. Use the ☰ menu from Billing, or go back to the main tabs and try again.',
  inventoryDrawerGroup: 'Inventory',
  navPurchaseOrders: 'Purchase orders',
  navPurchaseEntry: 'Purchase entry',
  navInventorySettings: 'Inventory settings',
  navInventoryMasters: 'Inventory masters',
  navMenuRecipes: 'Menu recipes',
  navVendors: 'Vendors',
  navWastage: 'Wastage',
  tabBilling: 'Billing',
  tabOrders: 'Orders',
  tabReports: 'Reports',
  tabSettings: 'Settings',
  navBack: 'Back',
  startStuck: 'This device does not answer',
  startStuckAdvice:
    'Its secure storage is busy. Wait a moment, then try again; if that does not help, restart the device.',
  announcementMaybeLater: 'Maybe later',
};
