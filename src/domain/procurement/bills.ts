import type { ThemeColors } from '@/theme';
import { purchaseEntryGrandTotal } from './amounts';
import { readDay } from './dates';
import type { SavedPurchaseEntry } from './types';

/* What screens say of a bill, and how bills are searched. */

export const billGrandTotal = purchaseEntryGrandTotal;

export function billPaymentTheme(paymentStatus: string, colors: ThemeColors) {
  switch (paymentStatus.toLowerCase()) {
    case 'paid':
      return { bg: colors.successBg, fg: colors.success, label: 'Paid' };
    case 'partial':
      return { bg: colors.warningBg, fg: colors.warning, label: 'Partial' };
    default:
      return { bg: colors.errorBg, fg: colors.error, label: 'Unpaid' };
  }
}

/** "INV-FF-2031", or "INV-2026-3F9A" without a number of the vendor's. */
export function formatBillNumber({ _id, invoiceNumber, invoiceDate, createdAt }: SavedPurchaseEntry): string {
  if (invoiceNumber) return `INV-${invoiceNumber}`;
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
