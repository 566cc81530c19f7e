import type { AxiosResponse } from 'axios';
import { tableIdFromOrderRow } from '@/domain/orders/rules/channels';
import { pickAddOnPendingFlag } from '@/domain/orders/rules/fields';
import type { PosOrder } from '@/domain/orders/types';
import { patchTablesQrAcceptOptimistic } from '@/domain/tables/cachedTables';
import { dropAnswersOnTheirWay } from '@/domain/tables/oneTable';
import { ids } from '@/platform/ids';
import { stopFetches } from '@/server/cache/cachedRows';
import { getQueryClient } from '@/server/cache/queryClientSingleton';
import { refetchLists } from '@/server/cache/refetchLists';
import { isCancelled, isNetworkError, isOfflineQueuedError } from '@/server/http/errors';
import { getIsOnlineCached } from '@/server/offline/network';
import { entityId } from '@/utils/ids';
import { billAdditions, keepAcceptance, unbillAdditions } from './acceptedDishes';
import { type OrderStatusOptions, orderAPI } from './api';
import { readOrder } from './replies';
import { afterOrderStatusChanged, patchOrderListsConfirmPending } from './writes';

export interface StatusChange extends OrderStatusOptions {
  id: string;
  status: string;
  /** The table whose tile changes at once. */
  tableId?: string;
}

/** Perhaps only the reply got lost. Sending it again is safe, for the server counts the answer once. */
export const againIfLost = <Reply>(send: () => Promise<Reply>): Promise<Reply> =>
  send().catch((error) => {
    // After a gateway's failure the client has sent it twice already.
    const isRepeated = error?.config?.__isRepeated === true;
    if (!isNetworkError(error) || isCancelled(error) || isRepeated || !getIsOnlineCached()) throw error;
    return send();
  });

/** Changes the status of an order. An acceptance shows at once, and is taken back when the server refuses it. */
export async function changeOrderStatus(change: StatusChange): Promise<AxiosResponse> {
  // A caller without a key gets one for his object: if he sends the same change again, the server counts it once.
  change.idempotencyKey ||= ids.uuid();
  const isAcceptance = change.status.toLowerCase() === 'confirmed';
  const stopped = isAcceptance ? stopLists(change) : [];
  const undo = isAcceptance ? showAsAccepted(change) : undefined;
  try {
    const send = () => orderAPI.updateOrderStatus(change.id, change.status, change);
    // What isn't kept for later would be told as failed, though the server has done it.
    const reply = await (change.skipOfflineQueue ? againIfLost(send) : send());
    refetchLists(...stopped);
    afterOrderStatusChanged(readOrder(reply.data));
    return reply;
  } catch (error) {
    if (undo && !isOfflineQueuedError(error)) {
      undo();
      // The lists' fetches were stopped, and the server may have made the change all the same.
      afterOrderStatusChanged();
    }
    throw error;
  }
}

/**
 * Stops fetches that have begun before: their replies would show the order as waiting again. Returns the lists that have to
 * be fetched anew.
 */
function stopLists({ tableId }: StatusChange): string[] {
  const lists = ['orders', 'tables'];
  const loading = lists.filter((list) => getQueryClient()?.isFetching({ queryKey: [list] }));
  for (const list of lists) stopFetches([list]);
  if (tableId) dropAnswersOnTheirWay(tableId);
  return loading;
}

function showAsAccepted({ id, tableId }: StatusChange): () => void {
  const accepted = { status: 'confirmed', sendToKitchen: true };
  const ways = [patchOrderListsConfirmPending(id), patchTablesQrAcceptOptimistic(tableId, id, accepted)];
  return () => {
    for (const undo of ways) undo();
  };
}

/** Accepts a guest's order, and what the guest wants to add to it. Every screen sends the same key, so it happens once. */
export async function acceptOrderOfGuest(
  order: PosOrder,
  tableId = tableIdFromOrderRow(order),
): Promise<AxiosResponse> {
  const id = entityId(order);
  const change = {
    id,
    status: 'confirmed',
    tableId: tableId || undefined,
    acceptGuestQrAddOns: pickAddOnPendingFlag(order) === true,
    idempotencyKey: `qr-accept:${id}`,
  };
  // On a slow line guests pay before the server has answered.
  await billAdditions(order);
  try {
    return await changeOrderStatus(change);
  } catch (error) {
    if (isOfflineQueuedError(error)) await keepAcceptance(order);
    else await unbillAdditions(order);
    throw error;
  }
}
