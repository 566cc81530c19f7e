import { printedDueTime } from '@/domain/printing/printItems';
import { receiptSenderOf, sendWhatsAppReceiptAfterPayment } from '@/domain/receipts/sendReceipt';
import type { AuthUser } from '@/server/session/user';
import { entityId } from '@/utils/ids';
import { textOf } from '@/utils/serverValues';
import { provisionalNumber, type SaleNumbers } from './salePapers';
import type { UnfinishedSale } from './types';

/** Sends the guest's receipt, if one was chosen. To be called after printing, for WhatsApp may open in front of the app. */
export function sendSaleReceipt(
  sale: UnfinishedSale,
  { order, invoiceNumber }: SaleNumbers,
  user: AuthUser | null,
): void {
  const { id, choices, customer, billing } = sale;
  const { sendReceipt, paymentMethod, deliveryMode } = choices;
  if (!sendReceipt || !customer?.phone) return;
  const amount =
    paymentMethod === 'pay_later'
      ? { amountPaid: 0, amountDue: billing.grandTotal, paymentMode: null }
      : { amountPaid: billing.grandTotal, paymentMode: paymentMethod };
  void sendWhatsAppReceiptAfterPayment({
    ...receiptSenderOf(user),
    ...amount,
    customerPhone: customer.phone,
    customerName: customer.name,
    clientOrderId: id,
    orderId: entityId(order) || null,
    // While the server doesn't have the sale, the receipt names the provisional number that the printed bill has.
    invoiceNumber: invoiceNumber ?? (order ? null : provisionalNumber(sale)),
    orderNumber: textOf(order?.orderNumber) || null,
    dueAt: printedDueTime(sale.scheduledAtIso) || undefined,
    deliveryMode,
    openDeviceShare: deliveryMode !== 'cloud_api',
  });
}
