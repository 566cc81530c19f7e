import { getQueryClient } from '@/server/cache/queryClientSingleton';
import { serverNow } from '@/server/session/jwt';
import { entityId } from '@/utils/ids';
import { pause } from '@/utils/pause';
import { getMergedOrdersFromQueryCache } from './cachedOrderCounts';
import type { OrderChatMessage } from './orderChatStore';
import { orderMessengerChatAllowed } from './orderMessenger';

/* Nobody tells again what guests wrote while the line was down. */

/** By order: when the newest message was written that this device knows of. */
let knownUntilMs = new Map<string, number>();
/** Of a conversation that was never looked at counts what came since somebody has signed in. */
let signedInMs = 0;

/** Which of the reads that have begun goes on. */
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

/** The lists of orders come first: they tell who may write. */
const PAUSE_MS = 2_000;

type Read = (orderId: string) => Promise<OrderChatMessage[]>;
type OnMissed = (orderId: string, message: OrderChatMessage) => void;

/**
 * Asks for the conversations of all guests who may still write, one after another. When the line has been down once more
 * meanwhile, that begins anew.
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
