import { withMeant } from '@/server/cache/overlay';
import { getIsOnlineCached } from '@/server/offline/network';
import { crewApi } from './api';
import { formFromCrew } from './form';
import type { CrewMember, CrewSaveBody } from './types';
import { CREW } from './useCrew';

/* What owners do to the accounts of their crew. `writeKinds.ts` tells where it shows. */

/** `list` with the changes that were made to `found` when `typed` came of it. */
const withTouched = (list: readonly string[], found: readonly string[], typed: readonly string[]) => [
  ...list.filter((one) => typed.includes(one) || !found.includes(one)),
  ...typed.filter((one) => !found.includes(one) && !list.includes(one)),
];

/**
 * Saves what was changed in a form. `found`: the account as the form found it. The server replaces the whole list of rights,
 * so those that weren't touched are sent as they are now: the form's older list would give back a right that somebody has
 * withdrawn meanwhile.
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
      // With the changes that were made on this device and haven't reached the server yet.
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
