import { withMeant } from '@/server/cache/overlay';
import { getIsOnlineCached } from '@/server/offline/network';
import { crewApi } from './api';
import { formFromCrew } from './form';
import type { CrewMember, CrewSaveBody } from './types';
import { CREW } from './useCrew';

/* What owners do to the accounts of their crew. `writeKinds.ts` tells where it shows. */

/** The list with what was added to `found` and taken from it. */
const withTouched = (list: readonly string[], found: readonly string[], typed: readonly string[]) => [
  ...list.filter((one) => typed.includes(one) || !found.includes(one)),
  ...typed.filter((one) => !found.includes(one) && !list.includes(one)),
];

/**
 * Saves what was changed in a form. `found`: the account as the form found it. The server takes all rights at once: those that
 * weren't touched go as they are now, or an open form would give back what somebody has withdrawn meanwhile.
 */
export async function saveCrewMember(
  found: CrewMember,
  { permissions, settings, ...body }: CrewSaveBody,
  key?: string,
): Promise<CrewMember> {
  const change: CrewSaveBody = { ...body };
  let seen = found;
  if (permissions) {
    if (getIsOnlineCached()) {
      // What was withdrawn here may still be on its way.
      const { permissions: now } = withMeant([CREW], await crewApi.get(found._id));
      seen = { ...found, permissions: now };
    }
    change.permissions = withTouched(seen.permissions, found.permissions, permissions);
  }
  if (settings) {
    const { settings: shown } = formFromCrew(found);
    const touched = Object.entries(settings).filter(([name, isOn]) => isOn !== shown[name]);
    change.settings = Object.fromEntries(touched);
  }
  return crewApi.update(found._id, change, key, seen);
}

export const setCrewActive = (id: string, isActive: boolean, key?: string): Promise<CrewMember> =>
  crewApi.update(id, { status: isActive ? 'active' : 'inactive' }, key);
