/*
 * Turns a saved bill into the label and number that screens show, and narrows a list of bills to a
 * typed search by vendor or invoice number. Nothing here changes a bill.
 */
import type { ThemeColors } from '@/theme';
import { purchaseEntryGrandTotal } from './amounts';
import { readDay } from './dates';
import { lookOf, type State } from './orderLabels';
import type { SavedPurchaseEntry } from './types';

/* What screens say of a bill, and how bills are searched. */

export const billGrandTotal = purchaseEntryGrandTotal;

/**
 * Keys are in lower case because the lookup lowers the status first; one that isn't listed shows
 * as Unpaid.
 */
const PAYMENTS: Record<string, State> = { paid: ['Paid', 'success'], partial: ['Partial', 'warning'] };

export const billPaymentTheme = (paymentStatus: string, colors: ThemeColors) =>
  lookOf(PAYMENTS[paymentStatus.toLowerCase()] ?? ['Unpaid', 'error'], colors);

/** "INV-FF-2031", or "INV-2026-3F9A" without a number of the vendor's. */
export function formatBillNumber({ _id, invoiceNumber, invoiceDate, createdAt }: SavedPurchaseEntry): string {
  if (invoiceNumber) return `INV-${invoiceNumber}`;
  // A typed date such as "05/03/2026" reads as null, so the year then comes from `createdAt`.
  const year = (readDay(invoiceDate) ?? readDay(createdAt) ?? new Date()).getFullYear();
  return `INV-${year}-${_id.slice(-4).toUpperCase()}`;
}

export function filterPurchaseBills(
  bills: readonly SavedPurchaseEntry[],
  search: string,
): readonly SavedPurchaseEntry[] {
  const text = search.trim().toLowerCase();
  if (!text) return bills;
  return bills.filter(({ supplierName, invoiceNumber = '' }) =>
    [supplierName, invoiceNumber].some((name) => name.toLowerCase().includes(text)),
  );
}
