import { exactNumber } from '@/domain/inventory/quantities';
import { usualUnit } from '@/domain/inventory/units';
import { openWhatsAppWithMessage } from '@/domain/support/whatsApp';
import { currentTexts } from '@/i18n/currentTexts';
import { dialogs } from '@/platform/dialogs';
import type { AuthUser } from '@/server/session/user';
import { formatIndianNumber } from '@/utils/money';
import { poItemIngredientName } from './amounts';
import { dateNow, formatPoDate } from './dates';
import { purchaseOrderShortId } from './orderLabels';
import type { PurchaseOrder, Vendor } from './types';
import { restaurantDisplayName } from './vendorNames';

/* What vendors read on WhatsApp. */

export interface PurchaseOrderMessageLine {
  name: string;
  /** In the ingredient's own unit, like the price. */
  orderedQuantity: number;
  unit: string;
  purchasePricePerUnit?: number;
}

interface PurchaseOrderMessage {
  vendorName: string;
  restaurantName: string;
  poId: string;
  lines: readonly PurchaseOrderMessageLine[];
  /** The present time by default. */
  createdAt?: string;
}

/** Vendors read kilograms and litres, whatever unit the stock is kept in. */
const SHOWN_UNITS: Record<string, [label: string, size: number]> = {
  grams: ['kg', 1000],
  kg: ['kg', 1],
  ml: ['L', 1000],
  milliliter: ['L', 1000],
  milliliters: ['L', 1000],
  liters: ['L', 1],
  pieces: ['pcs', 1],
};

function lineText({ name, orderedQuantity, unit, purchasePricePerUnit = 0 }: PurchaseOrderMessageLine) {
  const [label, size] = SHOWN_UNITS[usualUnit(unit)] ?? [unit, 1];
  const price = `@ ₹${exactNumber(purchasePricePerUnit * size)}/${label || 'unit'}`;
  return [`${name} — *${exactNumber(orderedQuantity / size)} ${label}*`, purchasePricePerUnit > 0 && price]
    .filter(Boolean)
    .join(' ');
}

const greeting = (vendorName: string) => `${['Hello', vendorName].filter(Boolean).join(' ')},`;

export function buildPurchaseOrderWhatsAppMessage(message: PurchaseOrderMessage): string {
  const { vendorName, restaurantName, poId, lines, createdAt } = message;
  const total = lines.reduce(
    (sum, { orderedQuantity, purchasePricePerUnit = 0 }) => sum + orderedQuantity * purchasePricePerUnit,
    0,
  );
  return [
    greeting(vendorName),
    '',
    `Purchase order from *${restaurantName}*`,
    '',
    'Please supply the following items:',
    '',
    ...lines.map((line, place) => `${place + 1}. ${lineText(line)}`),
    '',
    ...(total > 0 ? [`*Estimated total:* ₹${formatIndianNumber(total, 0, 3)}`, ''] : []),
    `*PO ref:* #${purchaseOrderShortId(poId)}`,
    `*Date:* ${formatPoDate(createdAt || dateNow().toISOString())}`,
    '',
    'Kindly confirm availability and expected delivery time.',
    '',
    'Thank you,',
    restaurantName,
  ].join('\n');
}

export const buildWhatsAppMessageFromPo = (order: PurchaseOrder, user: AuthUser | null): string =>
  buildPurchaseOrderWhatsAppMessage({
    vendorName: order.vendor?.name ?? '',
    restaurantName: restaurantDisplayName(user),
    poId: order._id,
    lines: order.items.map((item) => ({
      ...item,
      name: poItemIngredientName(item),
      unit: item.ingredient.unit,
    })),
    createdAt: order.createdAt,
  });

export const buildVendorWhatsAppMessage = (vendorName: string, restaurantName: string): string =>
  [
    greeting(vendorName),
    '',
    `This is *${restaurantName}*. We'd like to connect regarding our ingredient supply.`,
    '',
    'Thank you!',
  ].join('\n');

/** Resolves with false if WhatsApp can't be opened, after telling the user. */
export async function sharePurchaseOrderOnWhatsApp(message: string, vendorPhone = ''): Promise<boolean> {
  if (await openWhatsAppWithMessage(vendorPhone, message)) return true;
  const t = currentTexts();
  void dialogs.alert(t.menuAlertTitle, t.poWhatsAppNotSupported);
  return false;
}

export const openVendorWhatsApp = (
  { name, phone }: Pick<Vendor, 'name' | 'phone'>,
  user: AuthUser | null,
): Promise<boolean> =>
  sharePurchaseOrderOnWhatsApp(buildVendorWhatsAppMessage(name, restaurantDisplayName(user)), phone);
