import { useEffect, useState } from 'react';
import { events } from '@/platform/events';
import { parseRequestBody } from '@/server/http/requestIds';
import { listPendingMutations, OFFLINE_MUTATION_QUEUE_CHANGED } from '@/server/offline/mutationStore';
import { entityId } from '@/utils/ids';
import type { UnknownRecord } from '@/utils/serverValues';
import { shareById } from '@/utils/shareById';
import type { MenuItem } from './types';

/* Changes of the menu that wait on this device for the network. They outlive the app, and until then the server's menu is older. */

/** What a save of a dish sets, as the dish shows it. */
export function shownMembers({ clearImage, description, imageData, imageMime, ...members }: UnknownRecord) {
  return { ...members, ...(clearImage === true && { image: undefined }) } as Partial<MenuItem>;
}

type List =
  | '/menu'
  | '/menu/categories'
  | '/raw-materials'
  | '/vendors'
  | '/purchases'
  | `/inventory-masters/${string}`;

/** Gives what makes the records that the server has those that it will have. */
export async function readWaitingChanges(list: List) {
  const changes = new Map<string, object | null>();
  for (const { method, url, data } of await listPendingMutations().catch(() => [])) {
    const id = url.startsWith(`${list}/`) ? url.slice(list.length + 1) : '/';
    if (id.includes('/')) continue;
    if (/^delete$/i.test(method)) changes.set(id, null);
    if (/^put$/i.test(method))
      changes.set(id, { ...changes.get(id), ...shownMembers(parseRequestBody(data) ?? {}) });
  }
  return <Row extends object>(rows: readonly Row[]): Row[] =>
    rows.flatMap((row) => {
      const change = changes.get(encodeURIComponent(entityId(row)));
      if (change === null) return [];
      return change ? { ...row, ...change } : row;
    });
}

/** What is new and waits: the bodies of the writes that add to the list. `onDelivered` hears when some have left. */
export function useWaitingNew(list: List, onDelivered: () => void) {
  const [waiting, setWaiting] = useState<readonly UnknownRecord[]>([]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another function is no news.
  useEffect(() => {
    let isMounted = true;
    let count = 0;
    const read = async () => {
      const writes = await listPendingMutations().catch(() => null);
      if (!isMounted || !writes) return;
      const added = writes
        .filter((write) => write.url === list && /^post$/i.test(write.method))
        .map(({ id, data }) => ({ ...parseRequestBody(data), id }));
      if (added.length < count) onDelivered();
      count = added.length;
      setWaiting((before) => shareById(before, added));
    };
    void read();
    const subscription = events.on(OFFLINE_MUTATION_QUEUE_CHANGED, read);
    return () => {
      isMounted = false;
      subscription.remove();
    };
  }, [list]);
  return waiting;
}
