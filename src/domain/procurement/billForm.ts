import { exactNumber, readQuantity } from '@/domain/inventory/quantities';
import { localYmd } from '@/utils/calendar';
import { computeEntryLineTotals, summarizeEntry } from './amounts';
import { dateNow } from './dates';
import type { EntryLineTotals, PaymentStatus, PurchaseEntryLine, PurchaseType } from './types';

/* What is typed of a vendor's bill: while its goods are received, or later in a form of its own. */

export interface BillHead {
  invoiceNumber: string;
  invoiceDate: string;
  purchaseType: PurchaseType;
  paymentStatus: PaymentStatus;
  /** From another state: IGST in place of CGST and SGST. */
  isInterState: boolean;
  /** Typed if the status is "Partial". */
  paidAmount: string;
}

export const newBillHead = (): BillHead => ({
  invoiceNumber: '',
  invoiceDate: localYmd(dateNow()),
  purchaseType: 'Credit',
  paymentStatus: 'Unpaid',
  isInterState: false,
  paidAmount: '0',
});

/** "Partial" leaves the amount as it is: after "Paid" the user begins with all of it. */
export function paymentChosen(paymentStatus: PaymentStatus, grandTotal: number): Partial<BillHead> {
  const paidAmount = { Paid: exactNumber(grandTotal), Unpaid: '0', Partial: undefined }[paymentStatus];
  return { paymentStatus, ...(paidAmount !== undefined && { paidAmount }) };
}

/** The number in a field: 0 if it is empty, null if it is no number or negative. `unit`: in which quantities are typed. */
export function readAmount(text: string, unit?: string): number | null {
  const amount = text.trim() ? readQuantity(text, unit) : 0;
  return amount === null || amount < 0 ? null : amount;
}

/** Null above 100 % too: that is a price in the wrong field. */
export function readGst(text: string): number | null {
  const percent = readAmount(text);
  return percent !== null && percent <= 100 ? percent : null;
}

export const billSummary = (lines: readonly EntryLineTotals[], { paymentStatus, paidAmount }: BillHead) =>
  summarizeEntry(lines, paymentStatus, readAmount(paidAmount) ?? 0);

export interface TypedBillLine {
  itemId: string;
  itemName: string;
  unit: string;
  qty: string;
  purchasePrice: string;
  gstPct: string;
}

/** The line as the server wants it. Unreadable numbers count as 0 here: check them before a save. */
export function pricedLine(typed: TypedBillLine, isInterState: boolean): PurchaseEntryLine {
  const { itemId, itemName, unit } = typed;
  const qty = readAmount(typed.qty, unit) ?? 0;
  const purchasePrice = readAmount(typed.purchasePrice) ?? 0;
  const gstPct = readGst(typed.gstPct) ?? 0;
  const totals: EntryLineTotals = computeEntryLineTotals(qty, purchasePrice, gstPct, isInterState);
  return { itemName, itemId, qty, unit, purchasePrice, gstPct, ...totals };
}
