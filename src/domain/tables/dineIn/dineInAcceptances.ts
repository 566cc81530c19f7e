import { parseRequestBody } from '@/server/http/requestIds';
import { listPendingMutations } from '@/server/offline/mutationStore';
import { listUnderWay } from '@/server/offline/writesUnderWay';
import { listOf } from '@/utils/serverValues';

/** Staff have accepted the order, or an addition to it, and the server hasn't answered yet. */
export async function isAcceptanceWaiting(orderId: string): Promise<boolean> {
  const waiting = await listPendingMutations().catch(() => []);
  return [...listUnderWay(), ...waiting].some(({ url, data }) => {
    const { status, action, orderIds } = parseRequestBody(data) ?? {};
    // Several orders accepted at once are named in the body.
    const isAboutIt = url.includes(orderId) || listOf(orderIds).includes(orderId);
    return isAboutIt && (status === 'confirmed' || action === 'accept' || url.endsWith('/accept'));
  });
}
