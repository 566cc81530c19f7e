/*
 * Sends one action for several orders and reports the outcome. A rejection is first confirmed by
 * the user, with the money to return listed; other actions go out at once. The result is told from
 * inside `send`, and the failed ids then go to the caller through `onDone`, which lets a selection
 * keep those orders marked.
 */
import { useRef } from 'react';
import { useWrite } from '@/components/useWrite';
import { showToastDone, showToastQueued } from '@/domain/notifications/toastStore';
import type { OnlineOrderAction } from '@/domain/onlineOrders/actions';
import { changeOnlineOrders } from '@/domain/onlineOrders/changes';
import type { BulkResult } from '@/domain/onlineOrders/fallback';
import { followCancellations, moneyToReturn } from '@/domain/onlineOrders/moneyToReturn';
import { orderMessengerTitle } from '@/domain/orders/orderMessenger';
import { statusOf } from '@/domain/orders/rules/fields';
import type { PosOrder } from '@/domain/orders/types';
import { formatMsg } from '@/i18n';
import { currentTexts } from '@/i18n/currentTexts';
import { dialogs } from '@/platform/dialogs';
import { userConfirms } from '@/platform/userConfirms';
import { entityId } from '@/utils/ids';

interface BulkChange {
  /** The orders as they are shown to staff. */
  orders: readonly PosOrder[];
  action: OnlineOrderAction;
  title: string;
  failed: string;
  done: string;
  /** May contain {count} and {total}. */
  someFailed: string;
  onDone?: (failedIds: readonly string[]) => void;
}

function mayReject(orders: readonly PosOrder[]): Promise<boolean> {
  const t = currentTexts();
  const title = formatMsg(t.onlineBulkRejectTitle, { count: orders.length });
  // Cancelled orders are left out of the money lines but still count in the title. Three orders of
  // which one has money to return give "3" and a single line.
  const paid = orders.filter((order) => statusOf(order) !== 'cancelled' && moneyToReturn(order));
  const returns = paid.map((order) => `${moneyToReturn(order)} · ${orderMessengerTitle(order)}`);
  const question = [t.onlineBulkRejectBody, ...returns].join('\n');
  return userConfirms(title, question, { cancel: t.cancel, destructive: 'Reject' });
}

/** Changes several orders with one tap, and tells how many could not be changed. */
export function useBulkChange() {
  const { busy, write } = useWrite();
  // A ref changes at once, where state would wait for the next render and let a second tap open a
  // second question.
  const isAsking = useRef(false);

  async function change({ orders, action, onDone, ...texts }: BulkChange): Promise<void> {
    if (isAsking.current) return;
    isAsking.current = true;
    // The question is reached only for a rejection, because `||` stops at the first true side.
    const isMeant = action !== 'reject' || (await mayReject(orders));
    isAsking.current = false;
    if (!isMeant) return;
    await write({
      body: { orderIds: orders.map(entityId), action },
      async send(_body, key) {
        const result = await changeOnlineOrders(orders, action, `online-bulk-${key}`);
        // Shown even if the user has gone to another screen meanwhile.
        tell(result);
        return result;
      },
      title: texts.title,
      failed: texts.failed,
      onDone: (result) => onDone?.(result!.failedIds),
    });
    // Follows whatever outcome the write returned, and isn't awaited.
    if (action === 'reject') void followCancellations(orders);

    // Failures come first: if two of five failed and the rest are queued, only the alert with 2
    // and 5 is shown.
    function tell({ failedIds, isQueued }: BulkResult): void {
      if (failedIds.length > 0) {
        const counts = { count: failedIds.length, total: orders.length };
        void dialogs.alert(texts.title, formatMsg(texts.someFailed, counts));
      } else if (isQueued) showToastQueued();
      else showToastDone({ title: texts.done });
    }
  }
  return { busy, change };
}
