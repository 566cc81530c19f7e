import { isPaidAndWaiting } from '@/domain/orders/rules/acceptance';
import type { PosOrder } from '@/domain/orders/types';
import { orderIdOf } from '@/domain/tables/tableStatus';
import type { TranslationTable } from '@/i18n';
import { formatMsg } from '@/i18n/formatMsg';
import { formatWholeRupees } from '@/utils/money';
import { textOf } from '@/utils/serverValues';

/* How one of several orders at a table is told from the others. */

/** "#57" */
export function formatTableOrderPreviewLabel(order: PosOrder): string {
  const number = textOf(order.orderNumber) || orderIdOf(order).slice(-6);
  return `#${number || '—'}`;
}

export const orderPreviewCustomerName = (order: PosOrder, t: TranslationTable): string =>
  textOf(order.customerName) || t.tableQrOrdersGuestFallback;

/** In whole rupees. */
export const orderPreviewTotal = (order: PosOrder): number =>
  Math.max(0, Math.round(Number(order.totalAmount)) || 0);

/** What staff have to give back when they refuse an order that is paid; '' for nothing. */
export const owedToGuest = (order: PosOrder | null, t: TranslationTable): string =>
  order && isPaidAndWaiting(order)
    ? formatMsg(t.tableRejectPaidHint, { amount: formatWholeRupees(orderPreviewTotal(order)) })
    : '';
