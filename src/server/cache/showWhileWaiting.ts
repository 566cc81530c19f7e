import { partialMatchKey, type QueryKey } from '@tanstack/react-query';
import { events } from '@/platform/events';
import { listPendingMutations, OFFLINE_MUTATION_QUEUE_CHANGED } from '@/server/offline/mutationStore';
import { listRefusedMutations } from '@/server/offline/refusedMutations';
import { type AccountStamp, currentAccountStamp, isSameAccount } from '@/server/session/accountStamp';
import { getQueryClient } from './queryClientSingleton';
import { refetchLists } from './refetchLists';

interface WaitingChange {
  /** Of the cached data that shows it. */
  prefix: QueryKey;
  show: (data: unknown) => unknown;
  /** Under which it waits on the device. */
  url: string;
}

let changes: readonly (WaitingChange & { account: AccountStamp | null })[] = [];
let stopFollowing: (() => void) | undefined;

/** Goes on showing a change that waits for the network: until the server has it, all that it answers is older. */
export function showWhileWaiting(change: WaitingChange): void {
  changes = [...changes, { ...change, account: currentAccountStamp() }];
  stopFollowing ??= follow();
}

function follow(): () => void {
  const stopAnswers = getQueryClient()
    ?.getQueryCache()
    .subscribe(({ type, query, ...event }) => {
      if (type !== 'updated' || !('action' in event) || event.action.type !== 'success') return;
      const present = currentAccountStamp();
      const shown = changes
        .filter(({ account }) => isSameAccount(account, present))
        .filter(({ prefix }) => partialMatchKey(query.queryKey, prefix))
        .reduce((data, { show }) => show(data), query.state.data as unknown);
      if (shown !== query.state.data) query.setState({ data: shown });
    });
  const departures = events.on(OFFLINE_MUTATION_QUEUE_CHANGED, () => void forgetDeparted());
  return () => {
    stopAnswers?.();
    departures.remove();
  };
}

/** What the server has taken is shown rightly. What it has refused was never true. */
async function forgetDeparted(): Promise<void> {
  const waiting = await listPendingMutations().catch(() => null);
  if (!waiting) return;
  const isIn = (writes: readonly { url: string }[]) => (change: WaitingChange) =>
    writes.some(({ url }) => url.split('?', 1)[0] === change.url);
  const departed = changes.filter((change) => !isIn(waiting)(change));
  if (departed.length === 0) return;
  changes = changes.filter(isIn(waiting));
  if (changes.length === 0) {
    stopFollowing?.();
    stopFollowing = undefined;
  }
  const refused = await listRefusedMutations().catch(() => []);
  refetchLists(...departed.filter(isIn(refused)).map(({ prefix }) => prefix));
}
