import { exactNumber, readQuantity } from '@/domain/inventory/quantities';
import { localYmd } from '@/utils/calendar';
import { computeEntryLineTotals } from './receiveLines';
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

/** Quantity, price, GST or money. An empty field is 0; null for what can't be one of these. */
export function readAmount(text: string): number | null {
  const amount = text.trim() ? readQuantity(text) : 0;
  return amount === null || amount < 0 ? null : amount;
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
  const [qty, purchasePrice, gstPct] = [typed.qty, typed.purchasePrice, typed.gstPct].map(
    (text) => readAmount(text) ?? 0,
  ) as [number, number, number];
  const totals: EntryLineTotals = computeEntryLineTotals(qty, purchasePrice, gstPct, isInterState);
  return { itemName, itemId, qty, unit, purchasePrice, gstPct, ...totals };
}
