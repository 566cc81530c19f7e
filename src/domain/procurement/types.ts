/* Quantities are in the ingredient's own unit, prices in rupees for one of that unit, amounts in rupees. */

export interface PurchaseVendor {
  _id: string;
  /** Like the members below '' if the server has sent only the id. */
  name: string;
  phone: string;
  gstin: string;
  address: string;
}

export interface PurchaseOrderItem {
  /** All texts but `_id` are '' if the server has sent only the id. */
  ingredient: { _id: string; name: string; name_en: string; unit: string };
  orderedQuantity: number;
  receivedQuantity: number;
  /** 0: not known yet. */
  purchasePricePerUnit: number;
}

export interface PurchaseOrder {
  _id: string;
  /** "draft", "sent", "partially_received", "received" or "cancelled"; only the server sets it. */
  status: string;
  vendor: PurchaseVendor | null;
  items: readonly PurchaseOrderItem[];
  /** The server's own sum. Used only if there are no items. */
  totalAmount: number;
  createdAt: string;
  updatedAt: string;
}

export interface PurchaseOrderCreateRequest {
  vendorId: string | null;
  /** `unit`: as the user saw it. If the ingredient has another one before the order arrives, the server refuses it. */
  items: { ingredientId: string; orderedQuantity: number; unit: string }[];
}

export interface PurchaseReceiveRequest {
  /** What arrives now. */
  items: { ingredientId: string; receivedQuantity: number; purchasePricePerUnit: number }[];
}

export type Vendor = PurchaseVendor;

/** A missing member stays as it is; '' clears it. */
export type VendorSaveRequest = Partial<Pick<Vendor, 'name' | 'phone' | 'address'>>;

/** What a line of a bill comes to, each rounded to paise. */
export interface EntryLineTotals {
  taxable: number;
  cgst: number;
  sgst: number;
  igst: number;
  total: number;
}

export interface PurchaseEntryLine extends EntryLineTotals {
  itemName: string;
  itemId: string;
  qty: number;
  unit: string;
  purchasePrice: number;
  gstPct: number;
}

export interface PurchaseEntrySummary extends Omit<EntryLineTotals, 'total'> {
  grandTotal: number;
  paidAmount: number;
  balanceAmount: number;
}

export type PurchaseType = 'Credit' | 'Cash';
export type PaymentStatus = 'Unpaid' | 'Paid' | 'Partial';

/** A vendor's bill. It isn't linked to an order. */
export interface PurchaseEntry {
  supplierId?: string;
  supplierName: string;
  gstin?: string;
  invoiceNumber?: string;
  /** As it was typed: mostly "2026-03-05", but maybe "05/03/2026". */
  invoiceDate: string;
  purchaseType: PurchaseType;
  paymentStatus: PaymentStatus;
  isInterState: boolean;
  items: PurchaseEntryLine[];
  summary: PurchaseEntrySummary;
  paidAmount: number;
}

/** One that the server has. */
export interface SavedPurchaseEntry extends Omit<PurchaseEntry, 'purchaseType' | 'paymentStatus'> {
  _id: string;
  createdAt: string;
  purchaseType: string;
  paymentStatus: string;
}
