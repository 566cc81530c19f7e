import { getQueryClient } from '@/server/cache/queryClientSingleton';
import { serverNow } from '@/server/session/serverClock';
import { entityId } from '@/utils/ids';
import { pause } from '@/utils/pause';
import { getMergedOrdersFromQueryCache } from './cachedOrderCounts';
import type { OrderChatMessage } from './orderChatStore';
import { orderMessengerChatAllowed } from './orderMessenger';

/* What guests wrote while the line was down: no event brings it later, so the app has to ask. */

/** By order: when the newest message was written that this device knows of. */
let knownUntilMs = new Map<string, number>();
/** When somebody signed in. Of a conversation that wasn't read since, the messages after this moment count as missed. */
let signedInMs = 0;

/** The number of the latest read: one that began earlier stops. */
let turn = 0;

export function beginConversations(): void {
  turn += 1;
  knownUntilMs = new Map();
  signedInMs = serverNow();
}

const writtenMs = ({ createdAt }: OrderChatMessage) => Date.parse(createdAt ?? '') || 0;

const knownOf = (orderId: string) => knownUntilMs.get(orderId) ?? signedInMs;

export function noteMessages(orderId: string, messages: readonly OrderChatMessage[]): void {
  knownUntilMs.set(orderId, Math.max(knownOf(orderId), ...messages.map(writtenMs)));
}

/** Leaves the lists of orders time to load: they tell which guests may write. */
const PAUSE_MS = 2_000;

type Read = (orderId: string) => Promise<OrderChatMessage[]>;
type OnMissed = (orderId: string, message: OrderChatMessage) => void;

/**
 * Asks for the conversations of all guests who may still write, one after another. Another call, after the line was down
 * once more, ends the one that still runs.
 */
export async function readMissedMessages(read: Read, onMissed: OnMissed): Promise<void> {
  turn += 1;
  const current = turn;
  await pause(PAUSE_MS);
  const orders = getMergedOrdersFromQueryCache(getQueryClient()).filter(orderMessengerChatAllowed);
  for (const orderId of orders.map(entityId)) {
    if (turn !== current) return;
    const sinceMs = knownOf(orderId);
    const messages = await read(orderId).catch(() => []);
    for (const message of messages) if (writtenMs(message) > sinceMs) onMissed(orderId, message);
  }
}
