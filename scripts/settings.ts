import { isStoreChannel, readBuildSettings } from '../buildSettings';

type Env = Record<string, string | undefined>;

/**
 * Sample values for addresses and names: a release that still has one would lead its users to a site or a person that
 * doesn't exist.
 */
const SAMPLES = [
  'APP_ORDERING_SITE',
  'APP_WEBSITE',
  'APP_DOWNLOAD_PAGE',
  'APP_SUPPORT_EMAIL',
  'APP_SUPPORT_PHONES',
];

export const sampleSettings = (env: Env): string[] => SAMPLES.filter((name) => !env[name]?.trim());

/** Whether these are the arguments of a release: "--variant release", or one of a flavour, such as "storeRelease". */
export const isRelease = (args: readonly string[]): boolean =>
  /--variant[ =]\w*release\b/i.test(args.join(' '));

/** Why nobody could use a release with these settings, a sentence for each. */
export function releaseFaults(env: Env): string[] {
  const { versionCode, channel } = readBuildSettings(env);
  const faults: string[] = [];
  if (!env.APP_VERSION_CODE?.trim())
    faults.push('Set APP_VERSION_CODE: a whole number above that of the last release.');
  else if (!Number.isSafeInteger(versionCode) || versionCode < 1)
    faults.push(`APP_VERSION_CODE must be a whole number, and "${env.APP_VERSION_CODE}" is none.`);
  if (!env.APP_API_URL?.trim()) faults.push("Set APP_API_URL: your server's address.");
  for (const name of ['APP_API_URL', ...SAMPLES.slice(0, 3)]) {
    const address = env[name]?.trim();
    if (address && !/^https:\/\/./i.test(address))
      faults.push(`${name} must begin with "https://", and "${address}" doesn't.`);
  }
  if (channel !== 'sideload' && !isStoreChannel(channel))
    faults.push(`APP_CHANNEL must be "sideload" or "play", and "${channel}" is neither.`);
  return faults;
}
