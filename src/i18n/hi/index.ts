/*
 * Merges the Hindi tables of the app's areas into one flat object, which translations.ts pairs
 * with the English one. A table left out here shows up there, as its keys are then missing from
 * the Hindi side.
 */
import { billingReportsHi } from './billingReports';
import { checkoutHi } from './checkout';
import { commonHi } from './common';
import { customersHi } from './customers';
import { helpHi } from './help';
import { inventoryHi } from './inventory';
import { legalHi } from './legal';
import { mastersHi } from './masters';
import { menuHi } from './menu';
import { navigationHi } from './navigation';
import { onlineOrdersHi } from './onlineOrders';
import { ordersHi } from './orders';
import { preordersHi } from './preorders';
import { printingHi } from './printing';
import { procurementHi } from './procurement';
import { recipesHi } from './recipes';
import { settingsHi } from './settings';
import { tableOrdersHi } from './tableOrders';
import { tablesHi } from './tables';

/**
 * The keys share one namespace: if two tables held the same key, the later spread would win
 * without a compile error.
 */
export const hi = {
  ...menuHi,
  ...settingsHi,
  ...navigationHi,
  ...legalHi,
  ...helpHi,
  ...tablesHi,
  ...tableOrdersHi,
  ...ordersHi,
  ...onlineOrdersHi,
  ...preordersHi,
  ...mastersHi,
  ...recipesHi,
  ...inventoryHi,
  ...printingHi,
  ...procurementHi,
  ...billingReportsHi,
  ...checkoutHi,
  ...customersHi,
  ...commonHi,
};
