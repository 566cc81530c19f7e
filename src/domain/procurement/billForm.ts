import { exactNumber, readQuantity } from '@/domain/inventory/quantities';
import { localYmd } from '@/utils/calendar';
import { computeEntryLineTotals } from './amounts';
import type { EntryLineTotals, PaymentStatus, PurchaseEntryLine, PurchaseType } from './types';

/* A bill while it is typed: beside goods that are being received, or by itself. */

export interface BillHead {
  invoiceNumber: string;
  invoiceDate: string;
  purchaseType: PurchaseType;
  paymentStatus: PaymentStatus;
  /** From another state: IGST in place of CGST and SGST. */
  isInterState: boolean;
  /** Of a bill that is paid in part. */
  paidAmount: string;
}

export const newBillHead = (): BillHead => ({
  invoiceNumber: '',
  invoiceDate: localYmd(),
  purchaseType: 'Credit',
  paymentStatus: 'Unpaid',
  isInterState: false,
  paidAmount: '0',
});

/** Whoever then chooses "Partial" begins with all of it. */
export function paymentChosen(paymentStatus: PaymentStatus, grandTotal: number): Partial<BillHead> {
  const paidAmount = { Paid: exactNumber(grandTotal), Unpaid: '0', Partial: undefined }[paymentStatus];
  return { paymentStatus, ...(paidAmount !== undefined && { paidAmount }) };
}

/** Quantity, price, GST or money. An empty field is 0; null for what can't be one of these. `unit`: of a quantity. */
export function readAmount(text: string, unit?: string): number | null {
  const amount = text.trim() ? readQuantity(text, unit) : 0;
  return amount === null || amount < 0 ? null : amount;
}

/** Null above 100 % too: a price that slipped into the wrong field. */
export function readGst(text: string): number | null {
  const percent = readAmount(text);
  return percent !== null && percent <= 100 ? percent : null;
}

export interface TypedBillLine {
  itemId: string;
  itemName: string;
  unit: string;
  qty: string;
  purchasePrice: string;
  gstPct: string;
}

/** The line as it goes to the server. Until a save has checked them, unreadable numbers count as 0. */
export function pricedLine(typed: TypedBillLine, isInterState: boolean): PurchaseEntryLine {
  const { itemId, itemName, unit } = typed;
  const qty = readAmount(typed.qty, unit) ?? 0;
  const purchasePrice = readAmount(typed.purchasePrice) ?? 0;
  const gstPct = readGst(typed.gstPct) ?? 0;
  const totals: EntryLineTotals = computeEntryLineTotals(qty, purchasePrice, gstPct, isInterState);
  return { itemName, itemId, qty, unit, purchasePrice, gstPct, ...totals };
}
