import { useCallback } from 'react';
import { parseRequestBody } from '@/server/http/requestIds';
import { entityId } from '@/utils/ids';
import type { UnknownRecord } from '@/utils/serverValues';
import { listPendingMutations } from './mutationStore';
import { useDepartures } from './useDepartures';
import { useQueueValue } from './useQueueValue';

/*
 * Changes of a list's records that wait on this device for the network. They outlive the app, and until then the server's
 * records are older. A list is named by its route: "/menu".
 */

/** Gives what makes the records that the server has those that it will have. `shown`: what a body sets, as records show it. */
export async function readWaitingChanges(list: string, shown = (body: UnknownRecord): object => body) {
  const changes = new Map<string, object | null>();
  for (const { method, url, data } of await listPendingMutations().catch(() => [])) {
    const id = url.startsWith(`${list}/`) ? url.slice(list.length + 1) : '/';
    if (id.includes('/')) continue;
    if (/^delete$/i.test(method)) changes.set(id, null);
    if (/^put$/i.test(method))
      changes.set(id, { ...changes.get(id), ...shown(parseRequestBody(data) ?? {}) });
  }
  return <Row extends object>(rows: readonly Row[]): Row[] =>
    rows.flatMap((row) => {
      const change = changes.get(encodeURIComponent(entityId(row)));
      if (change === null) return [];
      return change ? { ...row, ...change } : row;
    });
}

const NONE: readonly (UnknownRecord & { id: string })[] = [];

/**
 * What is new and waits: the bodies of the writes that add to the list, with their ids and addresses. `onDelivered` hears,
 * once for a burst, when some have left: where a table of kinds says what is read anew, nobody needs it.
 */
export function useWaitingNew(
  list: string | RegExp,
  onDelivered: () => unknown = () => undefined,
): readonly UnknownRecord[] {
  const read = useCallback(async () => {
    const added = (await listPendingMutations()).filter(
      ({ url, method }) => /^post$/i.test(method) && url.match(list)?.[0] === url,
    );
    return added.map(({ id, url, data }) => ({ ...parseRequestBody(data), id, url }));
  }, [list]);
  const waiting = useQueueValue<typeof NONE>(read, NONE);
  useDepartures(waiting, onDelivered);
  return waiting;
}
