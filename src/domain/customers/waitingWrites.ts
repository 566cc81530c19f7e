import { parseRequestBody } from '@/server/http/requestIds';
import { listPendingMutations } from '@/server/offline/mutationStore';
import type { OfflineMutation } from '@/server/offline/mutationTypes';
import { useDepartures } from '@/server/offline/useDepartures';
import { useQueueValue } from '@/server/offline/useQueueValue';
import { textOf } from '@/utils/serverValues';
import { type CustomerEdit, cachedWithEdit } from './edits';

/* What was done to customers on this device and waits for the network. It outlives the app; until then the server's
   records are older. */

const NEW = '/crm/customer';
const PATH = /^\/crm\/customer\/([^/?]+)(?:\/(notes|tags)(?:\/([^/?]+))?)?$/;

const NONE: readonly OfflineMutation[] = [];

async function listWaiting(): Promise<readonly OfflineMutation[]> {
  const waiting = (await listPendingMutations()).filter(({ url }) => url.startsWith(NEW));
  return waiting.length > 0 ? waiting : NONE;
}

function editsOf(
  { id, method, data, enqueuedAt, userName, replayHeaders }: OfflineMutation,
  part?: string,
  tag?: string,
) {
  const body = parseRequestBody(data) ?? {};
  const isRemoval = /^delete$/i.test(method);
  const edits: CustomerEdit[] = [];
  if (part === 'notes') {
    edits.push({
      kind: 'note',
      note: {
        _id: replayHeaders?.['Idempotency-Key'] ?? id,
        text: textOf(body.text),
        createdByName: userName ?? '',
        createdAt: new Date(enqueuedAt).toISOString(),
      },
    });
  } else if (part === 'tags') {
    const tags = isRemoval ? [decodeURIComponent(tag ?? '')] : Array.isArray(body.tags) ? body.tags : [];
    for (const one of tags) edits.push({ kind: 'tag', tag: textOf(one), isOn: !isRemoval });
  } else {
    edits.push(isRemoval ? { kind: 'deletion' } : { kind: 'fields', fields: body });
  }
  return edits;
}

/** Makes of a customer or a list, as the server has it, what it will be. */
export async function withWaitingWrites<Data>(data: Data): Promise<Data> {
  let current: unknown = data;
  for (const write of await listWaiting().catch(() => NONE)) {
    const [, id, part, tag] = PATH.exec(write.url) ?? [];
    if (!id) continue;
    for (const edit of editsOf(write, part, tag))
      current = cachedWithEdit(current, decodeURIComponent(id), edit);
  }
  return current as Data;
}

/** Calls, once for a burst, when the server has taken or refused what waited. */
export const useDeliveries = (onDelivered: () => unknown): void =>
  useDepartures(useQueueValue(listWaiting, NONE), onDelivered);

/** Customers that were added here and aren't in the server's lists yet. */
export function useWaitingCustomers(): { id: string; name: string; phone: string }[] {
  return useQueueValue(listWaiting, NONE)
    .filter(({ url }) => url === NEW)
    .map(({ id, data }) => {
      const { name, phone } = parseRequestBody(data) ?? {};
      return { id, name: textOf(name), phone: textOf(phone) };
    });
}
