/*
 * Joins the English texts of the separate areas into one flat table.
 */
import { billingReportsEn } from './billingReports';
import { checkoutEn } from './checkout';
import { commonEn } from './common';
import { customersEn } from './customers';
import { helpEn } from './help';
import { inventoryEn } from './inventory';
import { legalEn } from './legal';
import { mastersEn } from './masters';
import { menuEn } from './menu';
import { navigationEn } from './navigation';
import { onlineOrdersEn } from './onlineOrders';
import { ordersEn } from './orders';
import { preordersEn } from './preorders';
import { printingEn } from './printing';
import { procurementEn } from './procurement';
import { recipesEn } from './recipes';
import { settingsEn } from './settings';
import { tableOrdersEn } from './tableOrders';
import { tablesEn } from './tables';

/**
 * The areas share one set of keys, with no prefix added here. If two of them used the same key,
 * the later spread would silently win, and `commonEn` comes last. A new area's texts are found
 * here only once its table is spread in.
 */
export const en = {
  ...menuEn,
  ...settingsEn,
  ...navigationEn,
  ...legalEn,
  ...helpEn,
  ...tablesEn,
  ...tableOrdersEn,
  ...ordersEn,
  ...onlineOrdersEn,
  ...preordersEn,
  ...mastersEn,
  ...recipesEn,
  ...inventoryEn,
  ...printingEn,
  ...procurementEn,
  ...billingReportsEn,
  ...checkoutEn,
  ...customersEn,
  ...commonEn,
};
