import { useCallback } from 'react';
import { parseRequestBody } from '@/server/http/requestIds';
import type { UnknownRecord } from '@/utils/serverValues';
import { listPendingMutations } from './mutationStore';
import { useQueueValue } from './useQueueValue';

const NONE: readonly UnknownRecord[] = [];

/**
 * New records that wait on this device for the network: the bodies of the writes that add to the list, with their ids and
 * addresses. The list is named by its route: "/menu".
 */
export function useWaitingNew(list: string | RegExp): readonly UnknownRecord[] {
  const read = useCallback(async () => {
    const added = (await listPendingMutations()).filter(
      ({ url, method }) => /^post$/i.test(method) && url.match(list)?.[0] === url,
    );
    return added.map(({ id, url, data }) => ({ ...parseRequestBody(data), id, url }));
  }, [list]);
  return useQueueValue(read, NONE);
}
