import { serverNow } from '@/server/session/serverClock';
import { textOf } from '@/utils/serverValues';
import { getCalendarDayKey, TIME_ZONE } from '@/utils/timeFormatter';
import type { BillingSettings } from './billingSettings';

type NumberSettings = Partial<
  Pick<BillingSettings, 'invoicePrefix' | 'invoiceNumberFormat' | 'invoiceSequenceStart' | 'branchCode'>
> & {
  /** The server's own next number, where it is known. */
  nextBillNumber?: unknown;
};

/** How the n-th next invoice number will look. The server gives the real one. */
export function previewInvoiceNumber(settings: NumberSettings, n = 1, now = new Date(serverNow())): string {
  const { invoicePrefix, invoiceNumberFormat, invoiceSequenceStart, branchCode, nextBillNumber } = settings;
  const known = typeof nextBillNumber === 'string' ? nextBillNumber.trim() : '';
  if (n === 1 && known) return known;

  const prefix = invoicePrefix?.trim() || 'INV';
  const start = Math.max(1, Number(invoiceSequenceStart) || 1);
  const sequence = String(start - 1 + n).padStart(6, '0');
  const day = getCalendarDayKey(now, TIME_ZONE);
  switch (invoiceNumberFormat) {
    case 'sequential':
      return `${prefix}-${sequence}`;
    case 'branch_sequential':
      return `${branchCode?.trim().slice(0, 6) || 'RST'}-${sequence}`;
    case 'fy_sequential':
      return `FY${financialYear(day)}-${sequence}`;
    default:
      return `${prefix}-${day.replaceAll('-', '')}-${sequence}`;
  }
}

/** "25-26" from April 2025 to March 2026. */
function financialYear(day: string): string {
  const first = Number(day.slice(0, 4)) - (day.slice(5, 7) < '04' ? 1 : 0);
  const twoDigits = (year: number) => String(year % 100).padStart(2, '0');
  return `${twoDigits(first)}-${twoDigits(first + 1)}`;
}

interface BillNumberFields {
  billNumber?: unknown;
  billPrintToken?: unknown;
  displayInvoiceNumber?: unknown;
  invoiceNumber?: unknown;
}

/** The bill number with up to three letters and digits of its print token in place of its last characters. */
export function formatDisplayInvoiceNumber(billNumber: unknown, token: unknown): string {
  const base = textOf(billNumber);
  const mark = textOf(token)
    .toUpperCase()
    .replace(/[^A-Z0-9]/g, '')
    .slice(0, 3);
  if (!base) return mark;
  if (mark.length < 2) return base;
  return base.length <= mark.length ? base + mark : base.slice(0, -mark.length) + mark;
}

/** The invoice number to show for an order; '' while it has no bill number, whatever else it carries. */
export function displayInvoiceFromOrder(order: BillNumberFields | null | undefined): string {
  const billNumber = textOf(order?.billNumber);
  if (!order || !billNumber) return '';
  const token = textOf(order.billPrintToken);
  if (token) return formatDisplayInvoiceNumber(billNumber, token);
  return textOf(order.displayInvoiceNumber ?? order.invoiceNumber) || billNumber;
}
