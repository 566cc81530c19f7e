import type { Routes } from '@/screens/areaRoutes';

export type ProcurementRoutes = {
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

export const procurementRoutes: Routes<ProcurementRoutes> = {
  PurchaseOrders: { title: (t) => t.navPurchaseOrders },
  PurchaseOrderForm: { title: (t) => t.poCreateTitle },
  PurchaseOrderDetail: { title: (t) => t.poDetailTitle },
  PurchaseOrderReceive: { title: (t) => t.poReceiveRecordTitle },
  PurchaseEntry: { title: (t) => t.navPurchaseEntry },
  PurchaseEntryForm: { title: (t) => t.peCreateTitle },
  PurchaseEntryDetail: { title: (t) => t.peDetailTitle },
  VendorList: { title: (t) => t.navVendors },
  VendorForm: { title: (t, params) => (params?.vendorId ? t.vendorEditTitle : t.vendorAddTitle) },
  WastageList: { title: (t) => t.navWastage },
  WastageForm: { title: (t) => t.wastageRecordTitle },
};
