import { sandbox } from './sandbox';
import type { PermissionAnswer, PermissionName, Permissions } from './types';

/**
 * Everything is granted unless switched off, one permission at a time:
 * `sandbox.set('permissions.POST_NOTIFICATIONS', 'denied')` (or "never_ask_again").
 */
const answerFor = (name: PermissionName) => sandbox.read<PermissionAnswer>(`permissions.${name}`, 'granted');

export const permissions: Permissions = {
  async check(name) {
    sandbox.record('permissions.check', name);
    return answerFor(name) === 'granted';
  },
  async request<Name extends PermissionName>(names: readonly Name[]) {
    sandbox.record('permissions.request', names);
    return Object.fromEntries(names.map((name) => [name, answerFor(name)])) as Record<Name, PermissionAnswer>;
  },
};
