import { appInfo } from '@/platform/appInfo';

/** The running version as users see it. */
export const APP_BUILD_VERSION = appInfo.version?.trim() || appInfo.nativeVersion?.trim() || '0.0.0';

/** The running build number, which the in-app update compares with the newest one; 0 when none is known. */
export function resolveVersionCode(): number {
  return parsePositiveCode(appInfo.nativeBuild) || parsePositiveCode(appInfo.versionCode);
}

function parsePositiveCode(value: string | number | null): number {
  const code = Number(value);
  return Number.isFinite(code) && code > 0 ? Math.floor(code) : 0;
}

export const APP_VERSION_CODE = resolveVersionCode();
