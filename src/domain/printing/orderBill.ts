/*
 * Prints the bill of a stored order once more. The order first passes a row of checks, each of
 * which can end in a refusal. Its lines then become print items and its stored amounts a billing
 * record; both go into the print parameters, and these to the shared bill printing, which may ask
 * the user about a retry. What comes back is either success or a refusal, whose message is what
 * the user still has to be told. The variant for buttons shows that message and signals when the
 * work starts and ends.
 */
import { billingSettingsFromUser } from '@/domain/billing/billingSettings';
import type { OrderBilling } from '@/domain/billing/orderBilling';
import { orderBillInvoiceNumber, orderMessengerTableLabel } from '@/domain/orders/orderMessenger';
import { isWithoutTable } from '@/domain/orders/rules/channels';
import { destinationOf } from '@/domain/orders/rules/destination';
import { statusOf } from '@/domain/orders/rules/fields';
import { deliveryChargeOf, isOrderPaidOnServer } from '@/domain/orders/rules/payment';
import { givenName } from '@/domain/orders/rules/printableNames';
import type { PosOrder } from '@/domain/orders/types';
import { isNativeAvailable } from '@/domain/printers/bridge';
import { resolveBillingAddress } from '@/domain/printers/choice';
import { dialogs } from '@/platform/dialogs';
import { getErrorMessage } from '@/server/http/errors';
import { useAuthStore } from '@/server/session/authStore';
import type { AuthUser } from '@/server/session/user';
import { entityId } from '@/utils/ids';
import { round2 } from '@/utils/money';
import { formatDecimal, textOf } from '@/utils/serverValues';
import { parseTimestamp } from '@/utils/timeFormatter';
import { buildBillPrintParams, NOT_PAID, reprintTime } from './billPrintParams';
import { isBillPrintBlocked, printBill } from './printFlow';
import { dueTimeOf, linesToPrintItems, withQuantity } from './printItems';

/** Without a message the user has been told already why there is no bill. */
type PrintResult = { ok: true } | { ok: false; message?: string };

const refused = (message?: string): PrintResult => ({ ok: false, message });

/** The amounts at which the order was sold: prices and taxes may have changed since. */
function billingOf(order: PosOrder, user: AuthUser | null): OrderBilling {
  const grandTotal = formatDecimal(order.totalAmount);
  const deliveryCharge = deliveryChargeOf(order);
  const taxable =
    order.subtotal == null ? round2(grandTotal - deliveryCharge) : formatDecimal(order.subtotal);
  const taxAmount = formatDecimal(order.taxAmount);
  const tax = {
    cgstAmount: formatDecimal(order.cgstAmount),
    sgstAmount: formatDecimal(order.sgstAmount),
    igstAmount: formatDecimal(order.igstAmount),
  };
  const discountAmount = formatDecimal(order.discountAmount);
  const isCustomerReceipt = order.receiptType === 'customer_receipt';
  // From today's settings come just the tax mode and the percentage; the amounts themselves are
  // read from the order.
  const { gstMode, defaultGstPercent } = billingSettingsFromUser(user);
  // The stored subtotal is what remains after the discount, so the discount is added back for the
  // dishes' sum: 112.27 with a discount of 7.77 gives 120.04. Tax counts as enabled unless the
  // order says exactly false, so an order without that field keeps it, while a customer receipt
  // switches it off. There is no breakdown when the stored tax is zero or less.
  return {
    itemsSubtotal: taxable + discountAmount,
    subtotal: taxable,
    discountAmount,
    deliveryCharge,
    taxAmount,
    ...tax,
    grandTotal,
    gstEnabled: order.gstEnabled !== false && !isCustomerReceipt,
    gstMode,
    receiptType: isCustomerReceipt ? 'customer_receipt' : 'tax_invoice',
    gstBreakdown:
      order.gstEnabled === false || taxAmount <= 0
        ? null
        : {
            taxable,
            cgst: tax.cgstAmount,
            sgst: tax.sgstAmount,
            igst: tax.igstAmount,
            totalGst: taxAmount,
            // Today's rate. If the amounts were taxed at another one, the bill shows that.
            gstPercent: defaultGstPercent,
          },
  };
}

/**
 * The order of the checks decides: a cancelled order says so even if it was paid. An unpaid one is
 * marked as not paid when it has no table; at a table it gets no mark.
 */
function stateOf(order: PosOrder): string | undefined {
  if (statusOf(order) === 'cancelled') return 'CANCELLED';
  if (isOrderPaidOnServer(order)) return 'PAID';
  return isWithoutTable(order) ? NOT_PAID : undefined;
}

/** Prints the bill of an order once more, from the order as it is stored. */
export async function printOrderBill(order: PosOrder, user: AuthUser | null): Promise<PrintResult> {
  // Also true while another bill waits for its printer or for the user's answer about a retry, and
  // for the bills of counter sales, since they share one counter.
  if (isBillPrintBlocked()) return refused('A bill print is already in progress.');
  if (!isNativeAvailable()) return refused('Bluetooth printing needs the Android app.');
  const address = resolveBillingAddress();
  if (!address) return refused('Choose a printer in Settings → Printing & billing.');
  // What staff have not accepted yet costs nothing so far.
  const lines = (order.items ?? [])
    .filter((line) => !line.awaitingGuestQrAddonAccept)
    .map((line) => ({ ...line, quantity: line.quantity ?? line.qty }));
  // A line may hold its count in either of two fields. The first one wins even when it is 0; the
  // second is used if the first is null or undefined.
  const items = withQuantity(linesToPrintItems(lines));
  // Checked after the filter above, so an order whose lines all still wait for acceptance is
  // refused too.
  if (items.length === 0) return refused('No line items to print for this order.');

  const number = orderBillInvoiceNumber(order);
  const billing = billingOf(order, user);
  const createdAt = parseTimestamp(order.createdAt);
  try {
    // Inside the try because building the parameters can fail as well as printing; either error
    // ends as a refusal with its message instead of reaching the caller.
    const bill = await buildBillPrintParams({
      user,
      address,
      orderNumber: number,
      invoiceNumber: number,
      orderType: order.orderType || 'counter',
      items,
      tableName: orderMessengerTableLabel(order) || undefined,
      orderMongoId: entityId(order) || null,
      dateTime: createdAt ? reprintTime(createdAt) : undefined,
      billing,
      isReprint: true,
      kotNumber: order.kotNumber,
      customerName: givenName(order.customerName),
      customerPhone: textOf(order.customerPhone),
      destination: destinationOf(order),
      dueAt: dueTimeOf(order),
      state: stateOf(order),
    });
    // The second argument says that a user is there: he can be asked for the permission and for a
    // retry.
    const outcome = await printBill(bill, true);
    if (outcome === 'printed') return { ok: true };
    // The remaining outcome means the user has skipped the print or had the refused permission
    // explained, so no message is passed on and he isn't told twice.
    return refused(outcome === 'failed' ? 'Print failed. Check the billing printer connection.' : undefined);
  } catch (error) {
    return refused(getErrorMessage(error) || 'Print failed');
  }
}

/** The same for a button: `onPrinting` tells it when it is busy, and a failure shows in an alert. */
export async function printOrderBillWithFeedback(
  order: PosOrder,
  { onPrinting }: { onPrinting?: (isPrinting: boolean) => void } = {},
): Promise<void> {
  onPrinting?.(true);
  const result = await printOrderBill(order, useAuthStore.getState().user);
  // Comes before the alert is awaited, so the button is no longer busy while the alert is open.
  onPrinting?.(false);
  if (!result.ok && result.message) await dialogs.alert('Print bill', result.message);
}
