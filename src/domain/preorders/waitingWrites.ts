import type { PosOrder } from '@/domain/orders/types';
import { listPendingMutations } from '@/server/offline/mutationStore';
import { useQueueValue } from '@/server/offline/useQueueValue';
import { entityId } from '@/utils/ids';

type Step = 'mark-paid' | 'preorder-status';

/** What was done with a pre-order on this device and the server hasn't heard of. */
export type WaitingSteps = ReadonlySet<Step>;

type WaitingPreOrders = ReadonlyMap<string, WaitingSteps>;

const WRITE = /^\/orders\/([^/?]+)\/(mark-paid|preorder-status)$/;

/** The same state draws nothing anew. */
const NONE: WaitingPreOrders = new Map();

async function readWaiting(): Promise<WaitingPreOrders> {
  const steps = new Map<string, Set<Step>>();
  for (const { url } of await listPendingMutations()) {
    const [, id, step] = WRITE.exec(url) ?? [];
    if (id) steps.set(id, (steps.get(id) ?? new Set()).add(step as Step));
  }
  return steps.size > 0 ? steps : NONE;
}

/** By their ids. The writes that wait outlive the app, and what the server's list says until then. */
export const useWaitingPreOrders = (): WaitingPreOrders => useQueueValue(readWaiting, NONE);

/** The pre-orders as they are once the server has heard of everything. Untouched ones stay the same objects. */
export function withWaitingSteps(orders: PosOrder[], waiting: WaitingPreOrders): PosOrder[] {
  if (waiting.size === 0) return orders;
  return orders.map((order) => {
    const steps = waiting.get(entityId(order));
    if (!steps) return order;
    return {
      ...order,
      ...(steps.has('mark-paid') && { paymentStatus: 'paid', preOrderStatus: 'SCHEDULED' }),
      ...(steps.has('preorder-status') && { preOrderStatus: 'COMPLETED', status: 'completed' }),
    };
  });
}
