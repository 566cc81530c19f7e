/*
 * Registers the crew's writes when it is loaded; it exports nothing, so it has to be imported for
 * that effect.
 */
import { defineWrites } from '@/server/offline/writeKinds';
import { readCrewMember } from './readCrewMember';
import { CREW } from './useCrew';

const shownIn = [CREW];

defineWrites(
  { route: 'POST /crew', shownIn },
  {
    route: 'PATCH /crew/:id',
    shownIn,
    read: readCrewMember,
    // The cached account has `isActive` where the body has `status`: { status: 'inactive' }
    // becomes { isActive: false }. Without a status the flag is left out, or a mere change of name
    // would switch the account off. The password never gets into the cache.
    members: ({ status, password: _, ...body }) =>
      status === undefined ? body : { ...body, isActive: status === 'active' },
  },
  { route: 'DELETE /crew/:id', shownIn },
  { route: 'POST /crew/:id/reset-password', shownIn },
  { route: 'POST /crew/:id/force-logout', shownIn },
  { route: 'POST /crew/:id/test-print', shownIn },
);
