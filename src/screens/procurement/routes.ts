/*
 * Declares the screens for orders, bills, vendors and wastage, with the parameters that each
 * takes. The type at the top is the contract for callers that navigate, and the table below
 * supplies a title, a loader and a gate for the same names. Screen modules are imported inside the
 * loader functions, so loading this table alone doesn't load them.
 */
import type { Routes } from '@/screens/areaRoutes';
import { lazyScreen } from '@/screens/lazyScreen';
import { billGate, orderGate, vendorGate, wastageGate } from './gates';

/**
 * `undefined` marks a screen that takes no parameters. The detail and receive screens can't do
 * without their id.
 */
export type ProcurementRoutes = {
  PurchaseOrders: undefined;
  PurchaseOrderForm: undefined;
  PurchaseOrderDetail: { purchaseOrderId: string };
  /**
   * `mode` may be left out, so the receiving screen needs a start mode of its own for that case.
   */
  PurchaseOrderReceive: { purchaseOrderId: string; mode?: 'stock' | 'bill' };
  PurchaseEntry: undefined;
  PurchaseEntryForm: undefined;
  PurchaseEntryDetail: { purchaseEntryId: string };
  VendorList: undefined;
  /** Without an id it makes a new vendor. */
  VendorForm: { vendorId?: string } | undefined;
  WastageList: undefined;
  WastageForm: undefined;
};

/**
 * Keyed by the type above: a route that is added there needs its entry here too. Each title is a
 * function of the translation table, so the text is looked up when the title is asked for and not
 * when this module loads.
 */
export const procurementRoutes: Routes<ProcurementRoutes> = {
  PurchaseOrders: {
    title: (t) => t.navPurchaseOrders,
    screen: lazyScreen(
      async () => (await import('./orders/PurchaseOrderListScreen')).PurchaseOrderListScreen,
    ),
    gate: orderGate,
  },
  PurchaseOrderForm: {
    title: (t) => t.poCreateTitle,
    screen: lazyScreen(
      async () => (await import('./orders/PurchaseOrderFormScreen')).PurchaseOrderFormScreen,
    ),
    gate: orderGate,
  },
  PurchaseOrderDetail: {
    title: (t) => t.poDetailTitle,
    screen: lazyScreen(
      async () => (await import('./orders/PurchaseOrderDetailScreen')).PurchaseOrderDetailScreen,
    ),
    gate: orderGate,
  },
  PurchaseOrderReceive: {
    // Receiving stands behind the gate for orders, also when it is opened with mode 'bill'.
    title: (t) => t.poReceiveRecordTitle,
    screen: lazyScreen(
      async () => (await import('./receive/PurchaseOrderReceiveScreen')).PurchaseOrderReceiveScreen,
    ),
    gate: orderGate,
  },
  PurchaseEntry: {
    title: (t) => t.navPurchaseEntry,
    screen: lazyScreen(async () => (await import('./hub/PurchaseEntryScreen')).PurchaseEntryScreen),
    gate: billGate,
  },
  PurchaseEntryForm: {
    title: (t) => t.peCreateTitle,
    screen: lazyScreen(async () => (await import('./bills/PurchaseEntryFormScreen')).PurchaseEntryFormScreen),
    gate: billGate,
  },
  PurchaseEntryDetail: {
    // The list of bills, the form and this page share one gate, so a change to it affects all
    // three.
    title: (t) => t.peDetailTitle,
    screen: lazyScreen(
      async () => (await import('./bills/PurchaseEntryDetailScreen')).PurchaseEntryDetailScreen,
    ),
    gate: billGate,
  },
  VendorList: {
    title: (t) => t.navVendors,
    screen: lazyScreen(async () => (await import('./vendors/VendorListScreen')).VendorListScreen),
    gate: vendorGate,
  },
  VendorForm: {
    // One screen serves two purposes, and the title follows the id. The parameters themselves may
    // be missing, hence the `?.`.
    title: (t, params) => (params?.vendorId ? t.vendorEditTitle : t.vendorAddTitle),
    screen: lazyScreen(async () => (await import('./vendors/VendorFormScreen')).VendorFormScreen),
    gate: vendorGate,
  },
  WastageList: {
    title: (t) => t.navWastage,
    screen: lazyScreen(async () => (await import('./wastage/WastageListScreen')).WastageListScreen),
    gate: wastageGate,
  },
  WastageForm: {
    title: (t) => t.wastageRecordTitle,
    screen: lazyScreen(async () => (await import('./wastage/WastageFormScreen')).WastageFormScreen),
    gate: wastageGate,
  },
};
