import { orderMessengerCustomerName } from '@/domain/orders/orderMessenger';
import { isPaidAndWaiting } from '@/domain/orders/rules/acceptance';
import type { PosOrder } from '@/domain/orders/types';
import { orderIdOf } from '@/domain/tables/tableStatus';
import type { TranslationTable } from '@/i18n';
import { formatMsg } from '@/i18n/formatMsg';
import { formatWholeRupees } from '@/utils/money';
import { textOf } from '@/utils/serverValues';

/* Texts that tell several orders at one table apart. */

/** "#57" */
export function formatTableOrderPreviewLabel(order: PosOrder): string {
  const number = textOf(order.orderNumber) || orderIdOf(order).slice(-6);
  return `#${number || '—'}`;
}

export const orderPreviewCustomerName = (order: PosOrder, t: TranslationTable): string =>
  orderMessengerCustomerName(order) || t.tableQrOrdersGuestFallback;

/** In whole rupees. */
export const orderPreviewTotal = (order: PosOrder): number =>
  Math.max(0, Math.round(Number(order.totalAmount)) || 0);

/** What staff have to give back if they reject an order that is paid; '' if nothing is. */
export const owedToGuest = (order: PosOrder | null, t: TranslationTable): string =>
  order && isPaidAndWaiting(order)
    ? formatMsg(t.tableRejectPaidHint, { amount: formatWholeRupees(orderPreviewTotal(order)) })
    : '';
