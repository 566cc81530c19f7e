import { listPendingMutations } from '@/server/offline/mutationStore';
import { useQueueValue } from '@/server/offline/useQueueValue';
import { entityId } from '@/utils/ids';
import type { PosOrder } from './types';
import { asPaid } from './writes';

type Step = 'mark-paid' | 'preorder-status';

/** What staff did with an order on this device and the server doesn't know yet. */
export type WaitingSteps = ReadonlySet<Step>;

type WaitingOrders = ReadonlyMap<string, WaitingSteps>;

const WRITE = /^\/orders\/([^/?]+)\/(mark-paid|preorder-status)$/;

/** Always the same object: a new one would draw the screens anew. */
const NONE: WaitingOrders = new Map();

async function readWaiting(): Promise<WaitingOrders> {
  const steps = new Map<string, Set<Step>>();
  for (const { url } of await listPendingMutations()) {
    const [, id, step] = WRITE.exec(url) ?? [];
    if (id) steps.set(id, (steps.get(id) ?? new Set()).add(step as Step));
  }
  return steps.size > 0 ? steps : NONE;
}

/**
 * The steps that wait for the network, by the id of their order. They outlast a restart, after which the server's list shows
 * the order as it was before them.
 */
export const useWaitingOrders = (): WaitingOrders => useQueueValue(readWaiting, NONE);

/** The orders as they are once the server has heard of everything. Untouched ones stay the same objects. */
export function withWaitingSteps(orders: readonly PosOrder[], waiting: WaitingOrders): readonly PosOrder[] {
  if (waiting.size === 0) return orders;
  return orders.map((order) => {
    const steps = waiting.get(entityId(order));
    if (!steps) return order;
    return {
      ...order,
      ...(steps.has('mark-paid') && asPaid(order)),
      ...(steps.has('preorder-status') && { preOrderStatus: 'COMPLETED', status: 'completed' }),
    };
  });
}
