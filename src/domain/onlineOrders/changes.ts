import {
  billAdditions,
  followAcceptances,
  keepAcceptance,
  tellLostDishes,
  unbillAdditions,
} from '@/domain/orders/acceptedDishes';
import { orderAPI } from '@/domain/orders/api';
import { patchCachedOrder, putCachedOrder, putCachedOrders } from '@/domain/orders/cachedOrders';
import { readOrder } from '@/domain/orders/replies';
import { statusOf } from '@/domain/orders/rules/fields';
import { getOnlineOrderStage } from '@/domain/orders/rules/onlineOrders';
import { isOrderPaidOnServer } from '@/domain/orders/rules/payment';
import { againIfLost } from '@/domain/orders/statusChange';
import type { PosOrder } from '@/domain/orders/types';
import { afterOrderStatusChanged } from '@/domain/orders/writes';
import { currentTexts } from '@/i18n/currentTexts';
import { refetchLists } from '@/server/cache/refetchLists';
import { isOfflineQueuedError } from '@/server/http';
import { entityId } from '@/utils/ids';
import {
  isKeptForLater,
  isOnlyAdditionWaiting,
  type OnlineOrderAction,
  patchOrderAfterAction,
} from './actions';
import { onlineOrdersAPI } from './api';
import type { BulkResult } from './fallback';
import { followUnheardAcceptance, maybeAutoPrintOnlineOrderKot } from './kot';

/* What staff do with online orders, and what follows on this device. */

/**
 * To be called after a failure too: another device may have been faster, or the server did it and only its reply got lost.
 */
function refresh(changed?: PosOrder | null): void {
  afterOrderStatusChanged(changed);
  refetchLists('online-orders');
}

/** Perhaps the cook has called it ready a moment ago: that is as far as "Packed" would bring it. */
const isAsSeen = (seen: PosOrder, now: PosOrder, action: OnlineOrderAction): boolean =>
  [seen, patchOrderAfterAction(seen, action)].map(getOnlineOrderStage).includes(getOnlineOrderStage(now)) &&
  isOnlyAdditionWaiting(seen) === isOnlyAdditionWaiting(now) &&
  seen.items?.length === now.items?.length;

/**
 * The orders on which the action still does what the user meant. Another device may have accepted one a moment ago: its
 * kitchen cooks, and a rejection that was meant for a waiting order would cancel it. Or the guest has added a dish, which
 * isn't packed yet.
 */
async function endable(orders: readonly PosOrder[], action: OnlineOrderAction): Promise<readonly PosOrder[]> {
  if (action !== 'reject' && action !== 'packed') return orders;
  // A hundred at once would hold up a sale.
  const options = { __goesAtOnce: orders.length === 1 };
  const read = async (order: PosOrder) => readOrder((await orderAPI.getOrder(entityId(order), options)).data);
  const current = await Promise.all(
    // An action that may wait for the network is done even if this can't be checked.
    orders.map((order) =>
      isKeptForLater(action) ? read(order).catch(() => order) : againIfLost(() => read(order)),
    ),
  );
  putCachedOrders(current.filter((order) => order !== null));
  return orders.filter((seen, place) => {
    const now = current[place];
    // The same tap may have done it before, and its reply got lost: then the server has nothing left to do.
    const isDone = !!now && statusOf(now) === statusOf(patchOrderAfterAction(seen, action));
    // The guest has paid since: a rejection would mean to give the money back.
    const isPaidSince = action === 'reject' && isOrderPaidOnServer(now) && !isOrderPaidOnServer(seen);
    return !!now && ((isAsSeen(seen, now, action) && !isPaidSince) || isDone);
  });
}

const showAfter = (orderId: string, action: OnlineOrderAction) =>
  patchCachedOrder(orderId, (order) => patchOrderAfterAction(order, action));

/** Resolves with the order as the server has it now, as far as it tells. */
export async function changeOnlineOrder(
  order: PosOrder,
  action: OnlineOrderAction,
  key: string,
): Promise<PosOrder | null> {
  const id = entityId(order);
  const isAddition = isOnlyAdditionWaiting(order);
  let changed: PosOrder | null;
  try {
    if ((await endable([order], action)).length === 0) {
      throw new Error(currentTexts().onlineOrderMovedOn);
    }
    if (action === 'accept') await billAdditions(order);
    const options = { idempotencyKey: key, acceptGuestQrAddOns: isAddition && action === 'accept' };
    const send = () => onlineOrdersAPI.runAction(id, action, options);
    const { data } = await (isKeptForLater(action) ? send() : againIfLost(send));
    changed = readOrder(data);
  } catch (error) {
    if (isOfflineQueuedError(error)) {
      showAfter(id, action);
      if (action === 'accept') {
        void followUnheardAcceptance([order]);
        await keepAcceptance(order);
      }
    } else {
      if (action === 'accept') await unbillAdditions(order);
      refresh();
    }
    throw error;
  }
  if (!changed) showAfter(id, action);
  refresh(changed);
  if (isAddition && action === 'accept') void tellLostDishes(order, changed);
  // An addition has a ticket of its own, which the server announces to all devices.
  if (action === 'accept' && !isAddition) {
    void maybeAutoPrintOnlineOrderKot(changed ?? patchOrderAfterAction(order, action));
  }
  return changed;
}

/** As many as the server takes at once. */
const BATCH = 50;

/** Fails only when nothing at all was changed. */
export async function changeOnlineOrders(
  orders: readonly PosOrder[],
  action: OnlineOrderAction,
  key: string,
): Promise<BulkResult> {
  const changeable = await endable(orders, action).catch((error) => {
    refresh();
    throw error;
  });
  const orderIds = changeable.map(entityId);
  const accepted = action === 'accept' ? changeable : [];
  await Promise.all(accepted.map(billAdditions));
  const failed = new Set(orders.filter((order) => !changeable.includes(order)).map(entityId));
  let isQueued = false;
  for (let from = 0; from < orderIds.length; from += BATCH) {
    const batch = orderIds.slice(from, from + BATCH);
    try {
      const result = await onlineOrdersAPI.bulkUpdate(batch, action, `${key}:${from}`);
      for (const id of result.failedIds) failed.add(id);
      isQueued ||= result.isQueued;
    } catch (error) {
      if (isOfflineQueuedError(error)) {
        isQueued = true;
        continue;
      }
      if (from === 0) {
        await Promise.all(accepted.map(unbillAdditions));
        refresh();
        throw error;
      }
      // What stopped this batch would stop the next ones.
      for (const id of orderIds.slice(from)) failed.add(id);
      break;
    }
  }
  await Promise.all(accepted.filter((order) => failed.has(entityId(order))).map(unbillAdditions));
  const done = changeable.filter((order) => !failed.has(entityId(order)));
  for (const order of done) showAfter(entityId(order), action);
  refresh();
  if (action === 'accept' && isQueued) void followUnheardAcceptance(done);
  if (action === 'accept') void Promise.all(done.map(keepAcceptance)).then(followAcceptances);
  return { failedIds: [...failed], isQueued };
}

/** Answers what a guest asks for: another order, or none. */
export async function answerCustomerRequest(
  order: PosOrder,
  requestId: string | undefined,
  answer: 'accept' | 'reject',
): Promise<void> {
  const id = entityId(order);
  if (!id || !requestId) throw new Error('Missing request');
  const send: (id: string, requestId: string) => Promise<{ data: unknown }> =
    answer === 'accept' ? orderAPI.acceptOrderRequest : orderAPI.rejectOrderRequest;
  try {
    const { data } = await againIfLost(() => send(id, requestId));
    const changed = readOrder(data);
    if (changed) putCachedOrder(changed);
  } finally {
    refresh();
  }
}
