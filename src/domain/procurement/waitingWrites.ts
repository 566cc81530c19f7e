import { listPendingMutations } from '@/server/offline/mutationStore';
import type { PurchaseOrder } from './types';

/** Orders that were marked as sent while there was no network: the server will say so too. */
export async function readWaitingSends(): Promise<(order: PurchaseOrder) => PurchaseOrder> {
  const writes = await listPendingMutations().catch(() => []);
  const sent = new Set(writes.map(({ url }) => url.match(/^\/purchases\/([^/]+)\/send$/)?.[1]));
  return (order) => (sent.has(encodeURIComponent(order._id)) ? asSent(order) : order);
}

export const asSent = (order: PurchaseOrder): PurchaseOrder =>
  order.status === 'draft' ? { ...order, status: 'sent' } : order;
