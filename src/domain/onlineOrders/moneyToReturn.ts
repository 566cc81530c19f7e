import { putCachedOrder } from '@/domain/orders/cachedOrders';
import { orderMessengerTitle } from '@/domain/orders/orderMessenger';
import { statusOf } from '@/domain/orders/rules/fields';
import { isOrderPaidOnServer } from '@/domain/orders/rules/payment';
import type { PosOrder } from '@/domain/orders/types';
import { fetchOrder } from '@/domain/tables/runningOrder';
import { currentTexts } from '@/i18n/currentTexts';
import { formatMsg } from '@/i18n/formatMsg';
import { dialogs } from '@/platform/dialogs';
import { entityId } from '@/utils/ids';
import { formatRupees } from '@/utils/money';
import { pause } from '@/utils/pause';
import { formatDecimal } from '@/utils/serverValues';
import { isOnlyAdditionWaiting } from './actions';

/* What staff have to give back when they end an order without a table. */

/** "₹588 is paid: give it back"; '' if nothing is paid. */
export function moneyToReturn(order: PosOrder): string {
  const amount = formatDecimal(order.totalAmount);
  const isDue = amount > 0 && isOrderPaidOnServer(order) && !isOnlyAdditionWaiting(order);
  return isDue ? formatMsg(currentTexts().orderGiveBack, { amount: formatRupees(amount) }) : '';
}

/** The orders for which staff were told: nobody gives the money back twice. */
const told = new Set<string>();

/**
 * To be called with the server's reply once an order is cancelled: another till may have taken the money a moment before, or
 * the guest has paid on his phone.
 */
export function tellMoneyToReturn(shown: PosOrder, ended: PosOrder | null): void {
  if (!ended || statusOf(ended) !== 'cancelled' || isOrderPaidOnServer(shown)) return;
  const text = moneyToReturn(ended);
  if (!text || told.has(entityId(shown))) return;
  told.add(entityId(shown));
  void dialogs.alert(orderMessengerTitle(shown), text);
}

/**
 * After a cancellation whose reply doesn't bring the order, or got lost: finds out what the server has done, which takes a
 * while on a dead line.
 */
export async function followCancellation(shown: PosOrder): Promise<void> {
  for (let tries = 0; tries < 20; tries += 1) {
    const now = await fetchOrder(entityId(shown)).catch(() => null);
    if (now) {
      putCachedOrder(now);
      tellMoneyToReturn(shown, now);
      return;
    }
    await pause(15_000);
  }
}

/** The same for many orders, one after another: a hundred requests at once would hold up a sale. */
export async function followCancellations(shown: readonly PosOrder[]): Promise<void> {
  for (const order of shown) await followCancellation(order);
}
