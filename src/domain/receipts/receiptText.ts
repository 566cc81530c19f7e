import { formatRupees } from '@/utils/money';
import { formatDate } from '@/utils/timeFormatter';
import type { WhatsAppReceiptInput } from './types';

export function greetingForNow(customerName?: string, restaurantName?: string) {
  const hour = new Date().getHours();
  const greeting = hour < 12 ? 'Good morning' : hour < 17 ? 'Good afternoon' : 'Good evening';
  const name = customerName?.trim();
  return {
    headline: `Thank you for dining with ${restaurantName?.trim() || 'our restaurant'}`,
    salutation: name ? `${greeting}, ${name}` : greeting,
  };
}

const amountText = (amount = 0) => formatRupees(Number.isFinite(Number(amount)) ? Number(amount) : 0);

export function buildLocalWhatsAppReceiptMessage(input: WhatsAppReceiptInput): string {
  const { invoiceNumber, orderNumber, amountPaid, amountDue, paymentMode, reviewUrl, supportPhone } = input;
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
    `Payment Mode: ${paymentMode?.toUpperCase() || '—'}`,
    `Date: ${formatDate(new Date(), 'en-IN', { day: 'numeric', month: 'long', year: 'numeric' })}`,
    '',
    'We hope to serve you again.',
    ...(reviewUrl ? ['', '⭐ Please rate your experience:', reviewUrl] : []),
    ...(supportPhone ? ['', `For support: ${supportPhone}`] : []),
    '',
    'Powered by Tavolex',
  ].join('\n');
}
