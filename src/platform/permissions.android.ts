/*
 * Checks and requests Android permissions by their short names, and treats a rejected system call
 * as a refusal.
 */
import { type Permission, PermissionsAndroid } from 'react-native';
import type { PermissionAnswer, PermissionName, Permissions } from './types';

/**
 * CAMERA becomes android.permission.CAMERA.
 */
const systemName = (name: PermissionName) => `android.permission.${name}` as Permission;

export const permissions: Permissions = {
  check: (name) => PermissionsAndroid.check(systemName(name)).catch(() => false),
  async request<Name extends PermissionName>(names: readonly Name[]) {
    const answers: Partial<Record<Permission, PermissionAnswer>> = await PermissionsAndroid.requestMultiple(
      names.map(systemName),
    ).catch(() => ({}));
    // Answers go back under the short names. After a failed request the list is empty, and each
    // name falls to 'denied'.
    return Object.fromEntries(names.map((name) => [name, answers[systemName(name)] ?? 'denied'])) as Record<
      Name,
      PermissionAnswer
    >;
  },
};
