import { queryOptions, useQuery } from '@tanstack/react-query';
import { events } from '@/platform/events';
import { changeCachedData } from '@/server/cache/cachedRows';
import { OFFLINE_MUTATION_QUEUE_CHANGED } from '@/server/offline/mutationStore';
import { flushQueuedMutations } from '@/server/offline/offlineMutationQueue';
import { useAuthStore } from '@/server/session/authStore';
import { restaurantIdOf } from '@/server/session/authUser';
import { shareById } from '@/utils/shareById';
import { withTimeout } from '@/utils/withTimeout';
import { rawMaterialAPI } from './api';
import { refreshStock } from './refreshStock';
import { materialDisplayName } from './stockRules';
import type { RawMaterial } from './types';
import { readWaitingWrites, type WaitingWrite, withWaitingWrites } from './waitingWrites';

/* All ingredients of the restaurant: one query, from which lists, searches, counts, details and pickers take. */

interface KnownMaterials {
  /** By name, as the server has them. */
  materials: readonly RawMaterial[];
  /** What the server doesn't have yet. */
  waiting: readonly WaitingWrite[];
}

const { compare } = new Intl.Collator(undefined, { sensitivity: 'base', numeric: true });

const byName = (materials: readonly RawMaterial[]): RawMaterial[] =>
  [...materials].sort((one, other) => compare(materialDisplayName(one), materialDisplayName(other)));

/** So long a list waits for changes that go first. */
const LONGEST_FLUSH_MS = 3_000;

async function readMaterials(): Promise<KnownMaterials> {
  followWaitingWrites();
  // A change whose reply was lost waits too, though the server has it: the list would count it twice.
  if ((await readWaitingWrites()).length > 0) {
    await withTimeout(flushQueuedMutations(), LONGEST_FLUSH_MS, () => new Error('Slow')).catch(
      () => undefined,
    );
  }
  const before = await readWaitingWrites();
  const materials = byName(await rawMaterialAPI.getRawMaterials());
  const waiting = await readWaitingWrites();
  // Delivered meanwhile, a change may be in neither.
  if (hasLost(before, waiting)) refreshSoon();
  return { materials, waiting };
}

const hasLost = (before: readonly WaitingWrite[], now: readonly WaitingWrite[]) =>
  before.some(({ id }) => now.every((one) => one.id !== id));

let nextRefresh: ReturnType<typeof setTimeout> | undefined;
/** After hours without network many changes reach the server one after another. */
const SETTLED_MS = 300;

function refreshSoon(): void {
  clearTimeout(nextRefresh);
  nextRefresh = setTimeout(refreshStock, SETTLED_MS);
}

const shownMaterials = ({ materials, waiting }: KnownMaterials) => withWaitingWrites(materials, waiting);

export const materialsQuery = (restaurantId: string) =>
  queryOptions({
    queryKey: ['raw-materials', restaurantId],
    queryFn: readMaterials,
    select: shownMaterials,
    structuralSharing: shareById,
    // Orders take from the stock all day, and other devices change it: nothing tells of that.
    staleTime: 5_000,
    enabled: restaurantId !== '',
  });

/** For a `RecordList` or `Loaded`; `data` is sorted by name. `isWatched`: somebody may look at it for hours. */
export function useRawMaterials({ isWatched = false } = {}) {
  const restaurantId = useAuthStore(({ user }) => restaurantIdOf(user));
  return useQuery({ ...materialsQuery(restaurantId), refetchInterval: isWatched && 60_000 });
}

const changeKnown = (change: (known: KnownMaterials) => KnownMaterials) =>
  changeCachedData(['raw-materials'], (known) => change(known as KnownMaterials));

/** Shows the server's record of an ingredient before the list is read anew. */
export function showSavedMaterial(saved: RawMaterial): void {
  changeKnown((known) => {
    const others = known.materials.filter(({ _id }) => _id !== saved._id);
    return { ...known, materials: byName([...others, saved]) };
  });
}

/** Takes one that the server has deleted out of the list before that is read anew: nobody can change it any more. */
export const hideDeletedMaterial = (id: string): void =>
  changeKnown((known) => ({ ...known, materials: known.materials.filter(({ _id }) => _id !== id) }));

let isFollowing = false;

/** What begins to wait shows at once; what has reached the server, or was refused, has the stock read anew. */
function followWaitingWrites(): void {
  if (isFollowing) return;
  isFollowing = true;
  events.on(OFFLINE_MUTATION_QUEUE_CHANGED, async () => {
    const now = await readWaitingWrites();
    const ids = new Set(now.map(({ id }) => id));
    let hasLeft = false;
    changeKnown((known) => {
      const left = known.waiting.filter(({ id }) => !ids.has(id));
      hasLeft ||= left.length > 0;
      // Until then it stays in view, or the old stock would come back for a moment.
      return left.length + now.length === known.waiting.length
        ? known
        : { ...known, waiting: [...left, ...now] };
    });
    if (hasLeft) refreshSoon();
  });
}
