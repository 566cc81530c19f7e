import type { Cart } from '@/domain/cart/cartStore';
import type { CartTable } from '@/domain/cart/types';
import { resolveOrderLineItems } from '@/domain/orders/rules/lineItems';
import { getPosOrderStockFlags } from '@/domain/orders/stockFlags';
import type { CreateOrderPayload } from '@/domain/orders/types';
import { normalizePhoneDigits } from '@/domain/preorders/fulfillment';
import { kotPrinter } from '@/domain/printers/kotPrinter';
import { filled } from '@/utils/filled';
import type { UnfinishedSale } from './types';

/** "Table 4", as staff typed it. */
export function tableWords(table: CartTable | null | undefined): string {
  const name = table?.name ?? '';
  return !name || /^table\b/i.test(name) ? name : `Table ${name}`;
}

/** A counter sale has no table at the server: its note tells the kitchen, on paper and on the display, where it goes. */
export const kitchenNotes = ({ selectedTable, orderNotes }: UnfinishedSale): string =>
  [tableWords(selectedTable), orderNotes].filter(Boolean).join('\n');

/** The sale as the server gets it. */
export function buildSaleRecord(
  sale: UnfinishedSale,
  cart: Cart,
): CreateOrderPayload & { clientOrderId: string } {
  const { id, timestamp, orderType, billing, customer, choices } = sale;
  const paymentMethod = choices.paymentMethod === 'pay_later' ? null : choices.paymentMethod;
  return {
    clientOrderId: id,
    orderType,
    items: resolveOrderLineItems(sale.lines),
    paymentMethod,
    paymentStatus: paymentMethod ? 'paid' : 'pending',
    totalAmount: billing.grandTotal,
    gstEnabled: billing.gstEnabled,
    createdAt: timestamp,
    ...filled({
      customerName: customer?.name,
      customerPhone: normalizePhoneDigits(customer?.phone),
      customerEmail: customer?.email,
      customerNotes: kitchenNotes(sale),
      kotPrinter: choices.printKot ? kotPrinter() : '',
    }),
    ...(billing.discountAmount > 0 && { discountAmount: billing.discountAmount }),
    ...(orderType === 'pre-order' && preOrderFields(cart)),
    ...getPosOrderStockFlags(),
  };
}

function preOrderFields(cart: Cart): Partial<CreateOrderPayload> {
  const { scheduledAtIso, preOrderFulfillmentType, preOrderFulfillmentDetails: details } = cart;
  if (!scheduledAtIso) return {};
  const { deliveryAddress, deliveryLandmark, deliveryPincode, vehicleNumber, fulfillmentNotes } = details;
  return {
    scheduledAt: scheduledAtIso,
    manualPreOrder: true,
    preOrderSource: 'pos_manual',
    preOrderFulfillmentType: preOrderFulfillmentType ?? undefined,
    ...filled({ deliveryAddress, deliveryLandmark, deliveryPincode }),
    ...(Number(details.guestCount) > 0 && { guestCount: Number(details.guestCount) }),
    ...filled({ vehicleNumber, fulfillmentNotes }),
  };
}
