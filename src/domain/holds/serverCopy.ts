import { withoutPictures } from '@/domain/cart/lines';
import { devWarn } from '@/platform/telemetry';
import { parseRequestBody } from '@/server/http/requestIds';
import { listPendingMutations, removeMutation } from '@/server/offline/mutationStore';
import { workQueues } from '@/utils/workQueues';
import { holdOrderAPI } from './api';
import type { HoldOrder } from './types';

/*
 * The server's copies of held orders. Nobody waits for them, and a refusal is not repeated. The requests for one order keep
 * their order, or its late creation would bring it back after it was sold.
 */

const inTurn = workQueues();

/** `read` gives the order as it is when its turn has come; nothing when it has ended. */
export function sendHoldToServer(id: string, read: () => HoldOrder | undefined): Promise<void> {
  return inTurn(id, async () => {
    // Only the newest copy is worth its place in the queue.
    await forgetQueuedCopies(id);
    const hold = read();
    if (hold) await holdOrderAPI.upsert(bodyOf(hold));
  }).catch((error) => devWarn('[hold-orders] push failed', error));
}

export function deleteHoldOnServer(id: string): void {
  if (!id) return;
  inTurn(id, async () => {
    await forgetQueuedCopies(id);
    await holdOrderAPI.remove(id);
  }).catch((error) => devWarn('[hold-orders] delete sync failed', error));
}

/** Copies that were made without a network still wait to be sent, and could be sent after the deletion. */
async function forgetQueuedCopies(id: string): Promise<void> {
  const waiting = await listPendingMutations().catch(() => []);
  for (const { id: mutationId, url, data } of waiting) {
    if (url === '/hold-orders' && parseRequestBody(data)?.id === id) await removeMutation(mutationId);
  }
}

function bodyOf(hold: HoldOrder): object {
  const { id, name, items, totalAmount, updatedAt, status, orderType, selectedTable, customer } = hold;
  const { tableId, scheduledAtIso, preOrderFulfillmentType } = hold;
  const { preOrderFulfillmentDetails, preOrderSetupComplete } = hold;
  return {
    id,
    name,
    items: items.map(withoutPictures),
    totalAmount,
    updatedAt,
    status,
    orderType,
    selectedTable,
    customer,
    tableId,
    scheduledAtIso,
    preOrderFulfillmentType,
    preOrderFulfillmentDetails,
    preOrderSetupComplete,
  };
}
