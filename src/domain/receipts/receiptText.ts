import { serverNow } from '@/server/session/serverClock';
import { firstLetters } from '@/utils/firstLetters';
import { formatRupees } from '@/utils/money';
import { formatDate, TIME_ZONE } from '@/utils/timeFormatter';
import type { WhatsAppReceiptInput } from './types';

const LONGEST_NAME = 40;
const LINK = /:\/\/|www\.|\S\.\p{L}{2,}\//iu;

/**
 * A name as guests type it, fit for a message in the restaurant's name: on one line. '' for one that holds a link, for the
 * message would be a stranger's.
 */
export function nameForMessage(name: string | null | undefined): string {
  const line = (name ?? '').replace(/[\s\p{Cc}]+/gu, ' ');
  return LINK.test(line) ? '' : firstLetters(line, LONGEST_NAME).trim();
}

/** A tablet's own clock and zone can be wrong. */
const HOUR = { timeZone: TIME_ZONE, hour: 'numeric', hourCycle: 'h23' } as const;
const DAY = { timeZone: TIME_ZONE, day: 'numeric', month: 'long', year: 'numeric' } as const;

export function greetingForNow(customerName?: string, restaurantName?: string) {
  const hour = Number(formatDate(new Date(serverNow()), 'en-IN', HOUR));
  const greeting = hour < 12 ? 'Good morning' : hour < 17 ? 'Good afternoon' : 'Good evening';
  const name = nameForMessage(customerName);
  return {
    headline: `Thank you for dining with ${restaurantName?.trim() || 'our restaurant'}`,
    salutation: name ? `${greeting}, ${name}` : greeting,
  };
}

const amountText = (amount = 0) => formatRupees(Number.isFinite(Number(amount)) ? Number(amount) : 0);

export function buildLocalWhatsAppReceiptMessage(input: WhatsAppReceiptInput): string {
  const { invoiceNumber, orderNumber, amountPaid, amountDue, paymentMode, dueAt } = input;
  const { reviewUrl, supportPhone } = input;
  const { headline, salutation } = greetingForNow(input.customerName, input.restaurantName);
  const isDue = amountDue !== undefined;
  return [
    headline,
    '',
    `${salutation},`,
    '',
    isDue ? 'Your bill is ready. Payment is pending.' : 'Your payment has been received successfully.',
    '',
    `Invoice No: ${invoiceNumber || orderNumber || '—'}`,
    isDue ? `Amount Due: ${amountText(amountDue)}` : `Amount Paid: ${amountText(amountPaid)}`,
    isDue ? 'NOT PAID YET' : `Payment Mode: ${paymentMode?.toUpperCase() || '—'}`,
    `Date: ${formatDate(new Date(serverNow()), 'en-IN', DAY)}`,
    ...(dueAt ? [`For: ${dueAt}`] : []),
    '',
    'We hope to serve you again.',
    ...(reviewUrl ? ['', '⭐ Please rate your experience:', reviewUrl] : []),
    ...(supportPhone ? ['', `For support: ${supportPhone}`] : []),
    '',
    'Powered by Tavolex',
  ].join('\n');
}
