import { hashKey, type QueryKey } from '@tanstack/react-query';
import { isOfflineQueuedError, type OfflineQueuedError } from '@/server/http/errors';
import { entityId } from '@/utils/ids';
import { isRecord } from '@/utils/serverValues';
import { changeCachedData, stopFetches } from './cachedRows';
import { getQueryClient } from './queryClientSingleton';
import { showWhileWaiting } from './showWhileWaiting';

/**
 * Shows in the cached data under a key prefix what is being saved, also while it waits for the network, and takes it back
 * when the server refuses. `show` sets values and changes nothing where they are set already. What `save` gives, or throws,
 * goes on to the caller.
 */
export async function showWhileSaving<Data, Reply>(
  prefix: QueryKey,
  show: (data: Data) => Data,
  save: () => Promise<Reply>,
): Promise<Reply> {
  const client = getQueryClient();
  const shown = new Map<string, { before: unknown; after: unknown }>();
  const showNow = () =>
    changeCachedData(prefix, (before, key) => {
      const after = show(before as Data);
      const hash = hashKey(key);
      if (!shown.has(hash)) shown.set(hash, { before, after });
      return after;
    });

  const wasLoading = client?.isFetching({ queryKey: prefix });
  // A reply on its way would bring the old value back. What else it would have told is asked for later.
  stopFetches(prefix);
  showNow();
  let isRefused = false;
  try {
    return await save();
  } catch (error) {
    isRefused = !isOfflineQueuedError(error);
    const { url } = (error as OfflineQueuedError).config ?? {};
    if (!isRefused && url) showWhileWaiting({ prefix, show: (data) => show(data as Data), url });
    throw error;
  } finally {
    if (isRefused) {
      changeCachedData(prefix, (now, key) => {
        const change = shown.get(hashKey(key));
        return change ? takeBack(now, change.after, change.before) : now;
      });
    } else {
      // A fetch that began meanwhile may have read the old value.
      showNow();
    }
    // After a lost reply only the server knows what holds.
    if (isRefused || wasLoading || client?.isFetching({ queryKey: prefix })) {
      void client?.invalidateQueries({ queryKey: prefix });
    }
  }
}

/** `now` without what led from `before` to `after`; what was changed again since stays. */
function takeBack(now: unknown, after: unknown, before: unknown): unknown {
  if (Object.is(after, before)) return now;
  if (Object.is(now, after)) return before;
  if (Array.isArray(now) && Array.isArray(after) && Array.isArray(before)) {
    if (after.length !== before.length) return now;
    return now.map((row, place) => {
      const at = entityId(row) ? after.findIndex((other) => entityId(other) === entityId(row)) : place;
      return at in after ? takeBack(row, after[at], before[at]) : row;
    });
  }
  if (!isRecord(now) || !isRecord(after) || !isRecord(before)) return now;
  const members = Object.keys(now).map((name) => [name, takeBack(now[name], after[name], before[name])]);
  return Object.fromEntries(members);
}
