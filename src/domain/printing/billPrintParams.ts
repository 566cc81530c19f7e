import { billingSettingsFromUser } from '@/domain/billing/billingSettings';
import {
  billMessagePresetFromUser,
  billMessagesToPrintFields,
  resolveBillMessages,
} from '@/domain/billing/billMessages';
import type { OrderBilling } from '@/domain/billing/orderBilling';
import { paperWidthChars } from '@/domain/printers/choice';
import type { BillPrintParams, GstBreakdown, PrintItem } from '@/domain/printers/types';
import { ensureRestaurantBillingFreshForPrint } from '@/domain/restaurant/billing';
import { usePosSettingsStore } from '@/domain/settings/posSettingsStore';
import type { PaperDetail } from '@/paper/types';
import { paperDotsForLabel } from '@/paper/width';
import { resolveRemoteMediaUri } from '@/server/http/mediaUrl';
import { useAuthStore } from '@/server/session/authStore';
import { getRestaurantId, restaurantOf } from '@/server/session/authUser';
import { serverNow } from '@/server/session/serverClock';
import type { AuthUser } from '@/server/session/user';
import { round2 } from '@/utils/money';
import { readText } from '@/utils/serverValues';
import { formatDate, TIME_ZONE } from '@/utils/timeFormatter';
import { withBillReviewQr } from './billReviewQr';

export interface BillPrintRequest {
  /** The user from whose restaurant the bill comes, for when nobody of that restaurant is signed in any more. */
  user?: AuthUser | null;
  address: string;
  orderNumber: string;
  /** Printed in place of the order's number. */
  invoiceNumber?: string;
  orderType: string;
  /** Of a bill without `billing`. */
  totalAmount?: number;
  items: PrintItem[];
  tableName?: string;
  /** The server's id of the order. */
  orderMongoId?: string | null;
  /** Without it the bill shows no tax. */
  billing?: OrderBilling | null;
  kotNumber?: string;
  customerName?: string;
  customerPhone?: string;
  destination?: readonly PaperDetail[];
  /** As it is printed. */
  dueAt?: string;
  state?: string;
  /** As it is to be printed; the present moment when missing. */
  dateTime?: string;
  isReprint?: boolean;
}

/**
 * Printed on bills that are paid later, which would otherwise look like a proof of payment. Not at tables: guests know there
 * that they haven't paid.
 */
export const NOT_PAID = 'NOT PAID YET';

/** By the restaurant's calendar and the server's clock, as bills are numbered: a tablet may be set to any day. */
export const printedDateTime = (date: Date) =>
  formatDate(date, 'en-IN', {
    timeZone: TIME_ZONE,
    year: 'numeric',
    month: 'numeric',
    day: 'numeric',
    hour: 'numeric',
    minute: 'numeric',
    second: 'numeric',
  });

/** For bills that are printed again: when the order was made, and when the paper was. */
export const reprintTime = (date: Date) =>
  formatDate(date, 'en-IN', {
    timeZone: TIME_ZONE,
    day: '2-digit',
    month: 'short',
    year: 'numeric',
    hour: '2-digit',
    minute: '2-digit',
  });

/** Dots for each module of the review code. */
export const reviewQrModuleSize = (): 3 | 4 => (usePosSettingsStore.getState().reviewQrSize <= 56 ? 3 : 4);

/** The setting is made for a preview that is 320 wide. */
export function logoMaxWidthDots(): number {
  const { logoWidthPx, paperSize } = usePosSettingsStore.getState();
  return Math.round((logoWidthPx * paperDotsForLabel(paperSize)) / 320);
}

/**
 * The GST rate by which the tax was worked out. An old bill may have another one than the restaurant has today
 * (`likelyPercent`).
 */
function gstPercentOf({ taxable, totalGst, gstPercent: likelyPercent }: GstBreakdown): number {
  if (!(taxable > 0)) return likelyPercent;
  const exact = (totalGst / taxable) * 100;
  const simplest = [likelyPercent, Math.round(exact), Math.round(exact * 10) / 10].find(
    (percent) => Math.abs((taxable * percent) / 100 - totalGst) < 0.011,
  );
  return simplest ?? round2(exact);
}

/** What a bill says about tax, reprints and the cashier. */
export function enrichBillPrintPayload(
  bill: BillPrintParams,
  user: AuthUser | null | undefined,
  billing?: OrderBilling | null,
): BillPrintParams {
  const restaurant = restaurantOf(user);
  const settings = billingSettingsFromUser(user);
  const includeGST = billing?.gstEnabled ?? settings.gstEnabled;
  // A table's bill carries no tax, but names the restaurant's number all the same.
  const hasGstNumber = includeGST || (settings.gstEnabled && bill.orderType === 'dine-in');
  const breakdown = includeGST ? billing?.gstBreakdown : null;
  const gstPercent = breakdown ? gstPercentOf(breakdown) : settings.defaultGstPercent;
  const gstNumber =
    readText(restaurant?.gstNumber) || readText(restaurant?.settings?.gstNumber) || readText(user?.gstNumber);
  return {
    ...bill,
    includeGST,
    gstNumber: (hasGstNumber && gstNumber) || undefined,
    gstBreakdown: breakdown ? { ...breakdown, gstPercent } : undefined,
    gstPercent,
    receiptType: billing?.receiptType ?? (includeGST ? 'tax_invoice' : 'customer_receipt'),
    totalAmount: billing?.grandTotal ?? bill.totalAmount,
    ...(billing && {
      subtotal: billing.subtotal,
      discountAmount: billing.discountAmount,
      deliveryCharge: billing.deliveryCharge,
      taxAmount: billing.taxAmount,
    }),
    isReprint: bill.isReprint === true,
    reprintLabel: bill.isReprint ? bill.reprintLabel : undefined,
    cashierName: user?.name,
  };
}

/**
 * Everything that stands on a bill. Waits a moment for the restaurant's newest settings and its review link; without a
 * network the bill is printed from what the device knows.
 */
export async function buildBillPrintParams(request: BillPrintRequest): Promise<BillPrintParams> {
  const { address, orderType, tableName, totalAmount, items, billing, isReprint, orderMongoId } = request;
  const [, { reviewQrUrl }] = await Promise.all([
    ensureRestaurantBillingFreshForPrint(),
    withBillReviewQr<{ reviewQrUrl?: string }>({}, orderMongoId),
  ]);

  const present = useAuthStore.getState().user;
  const isElsewhere = request.user && getRestaurantId(present) !== getRestaurantId(request.user);
  const user = (isElsewhere ? null : present) ?? request.user;
  const restaurant = restaurantOf(user);
  const shopName = readText(restaurant?.name) || readText(user?.restaurantName) || 'TAVOLEX POS';
  const number = (request.invoiceNumber || request.orderNumber).trim();
  const now = new Date(serverNow());
  const logoUrl =
    usePosSettingsStore.getState().printRestaurantLogo && resolveRemoteMediaUri(restaurant?.logo);
  const bill: BillPrintParams = {
    address,
    paperWidth: paperWidthChars(),
    restaurantName: shopName,
    shopName,
    orderNumber: number,
    billNumber: number,
    invoiceNumber: number,
    orderType,
    tableName,
    totalAmount: Number(totalAmount) || 0,
    items,
    fssaiNumber: restaurant?.fssaiNumber || undefined,
    address_line: restaurant?.businessAddress || restaurant?.address || undefined,
    phone: restaurant?.phone || undefined,
    dateTime: request.dateTime || printedDateTime(now),
    kotNumber: request.kotNumber || undefined,
    customerName: request.customerName?.trim() || undefined,
    customerPhone: request.customerPhone?.trim() || undefined,
    destination: request.destination,
    dueAt: request.dueAt || undefined,
    state: request.state,
    isReprint,
    reprintLabel: `Reprinted: ${reprintTime(now)}`,
    ...(logoUrl && { logoUrl, logoMaxWidthDots: logoMaxWidthDots() }),
    ...billMessagesToPrintFields(resolveBillMessages(billMessagePresetFromUser(user), shopName)),
    reviewQrUrl,
    reviewQrModuleSize: reviewQrModuleSize(),
  };
  return enrichBillPrintPayload(bill, user, billing);
}
