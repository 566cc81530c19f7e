import { withoutPictures } from '@/domain/cart/lines';
import { devWarn } from '@/platform/telemetry';
import { parseRequestBody } from '@/server/http/requestIds';
import { listPendingMutations, removeMutation } from '@/server/offline/mutationStore';
import { workQueues } from '@/utils/workQueues';
import { holdOrderAPI } from './api';
import type { HoldOrder } from './types';

/*
 * The server's copies of held orders. They are sent in the background, and a refused one isn't sent again. The requests for
 * one order go in turn: if its creation arrived after its deletion, an order that was sold would be back.
 */

const inTurn = workQueues();

/** `read` is called when the request's turn has come, and gives the order as it is then; nothing when it has ended. */
export function sendHoldToServer(id: string, read: () => HoldOrder | undefined): Promise<void> {
  return inTurn(id, async () => {
    // Older copies of the order may wait for the network: only the newest is sent.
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

/**
 * Copies that were made without a network still wait to be sent. Sent after the deletion, they would bring the order back.
 */
async function forgetQueuedCopies(id: string): Promise<void> {
  const waiting = await listPendingMutations().catch(() => []);
  for (const { id: mutationId, url, data } of waiting) {
    if (url === '/hold-orders' && parseRequestBody(data)?.id === id) await removeMutation(mutationId);
  }
}

/** The server sets `createdAt` itself. Tickets and notes matter only on this device, where the order is resumed. */
const bodyOf = ({ createdAt, idEnd, orderNotes, ...hold }: HoldOrder): object => ({
  ...hold,
  items: hold.items.map(withoutPictures),
});
