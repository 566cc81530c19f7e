import { refetchLists } from '@/server/cache/refetchLists';
import { showWhileSaving } from '@/server/cache/showWhileSaving';
import { entityId } from '@/utils/ids';
import { shareById } from '@/utils/shareById';
import { crewApi } from './api';
import type { CrewMember } from './types';

/** Under which the cache keeps everything about the crew. */
export const CREW = 'crew-management';

/** Sends a change of the crew and reads its lists anew. */
export async function changeCrew<Reply>(send: () => Promise<Reply>): Promise<Reply> {
  const reply = await send();
  refetchLists(CREW);
  return reply;
}

/** In the lists at once, and also while it waits for the network. */
export const setCrewActive = (id: string, isActive: boolean, key?: string): Promise<CrewMember> =>
  showWhileSaving(
    [CREW],
    (data: unknown) => {
      const show = (row: unknown) => (entityId(row) === id ? { ...(row as CrewMember), isActive } : row);
      return shareById(data, Array.isArray(data) ? data.map(show) : show(data));
    },
    () => changeCrew(() => crewApi.update(id, { status: isActive ? 'active' : 'inactive' }, key)),
  );

export const removeCrew = (id: string, key?: string): Promise<unknown> =>
  showWhileSaving(
    [CREW, 'list'],
    (members: CrewMember[]) => members.filter(({ _id }) => _id !== id),
    () => changeCrew(() => crewApi.remove(id, key)),
  );
