import type { StoredRecord } from '../core/store';

export interface Vendor extends StoredRecord {
  name: string;
  phone: string;
  address: string;
  gstin: string;
  /** Removed vendors are hidden from the list only. */
  isHidden: boolean;
}

export interface PurchaseLine {
  ingredient: { _id: string; name: string; name_en: string; unit: string };
  orderedQuantity: number;
  receivedQuantity: number;
  purchasePricePerUnit?: number;
}

export interface Purchase extends StoredRecord {
  status: 'draft' | 'sent' | 'partially_received' | 'received' | 'cancelled';
  /** A copy made when the order was created. */
  vendor: { _id: string; name: string; phone: string; gstin: string; address: string } | null;
  items: PurchaseLine[];
}

export interface PurchaseEntryLine {
  itemName: string;
  itemId: string;
  qty: number;
  unit: string;
  purchasePrice: number;
  gstPct: number;
  taxable: number;
  cgst: number;
  sgst: number;
  igst: number;
  total: number;
}

/** A vendor's bill. */
export interface PurchaseEntry extends StoredRecord {
  supplierId?: string;
  supplierName: string;
  gstin?: string;
  invoiceNumber?: string;
  invoiceDate: string;
  purchaseType: 'Credit' | 'Cash';
  paymentStatus: 'Unpaid' | 'Paid' | 'Partial';
  isInterState: boolean;
  items: PurchaseEntryLine[];
  summary: {
    taxable: number;
    cgst: number;
    sgst: number;
    igst: number;
    grandTotal: number;
    paidAmount: number;
    balanceAmount: number;
  };
  paidAmount: number;
}
