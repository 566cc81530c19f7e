import { APP_BUILD_VERSION, resolveVersionCode } from '@/platform/appVersion';
import type { RemoteAppVersion } from './remoteVersion';

export type UpdateDecision =
  | { kind: 'none' }
  | { kind: 'optional'; remote: RemoteAppVersion }
  | { kind: 'force'; remote: RemoteAppVersion; reason: 'below_minimum' | 'critical_flag' };

/** The running build number; 0 when none is known. */
export const getLocalVersionCode = (): number => resolveVersionCode();

export const getLocalVersionName = (): string => APP_BUILD_VERSION.trim() || '0.0.0';

/** Whether the running build must, may or need not be replaced. */
export function evaluateUpdateDecision(
  remote: RemoteAppVersion,
  localCode = getLocalVersionCode(),
): UpdateDecision {
  if (localCode <= 0 || localCode >= remote.latestVersionCode) return { kind: 'none' };
  if (localCode < remote.minimumSupportedVersion) return { kind: 'force', remote, reason: 'below_minimum' };
  if (remote.forceUpdate) return { kind: 'force', remote, reason: 'critical_flag' };
  return { kind: 'optional', remote };
}

/** "v216 (2.3.116)". */
export function formatVersionLabel(code: number, name: string): string {
  return name.trim() ? `v${code} (${name.trim()})` : `v${code}`;
}
