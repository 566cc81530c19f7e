import { storage } from '@/platform/storage';

/* When this device last asked for an update, which one its user put off, and which one waits for his permission. */

const LAST_CHECK_KEY = '@tavolex/appUpdate/lastCheckAt';
const DISMISSED_CODE_KEY = '@tavolex/appUpdate/dismissVersionCode';
const DISMISSED_AT_KEY = '@tavolex/appUpdate/dismissAt';
const WAITING_CODE_KEY = '@tavolex/appUpdate/waitingVersionCode';

export const ROUTINE_CHECK_INTERVAL_MS = 6 * 60 * 60_000;
/** Between the last check and one on return to the app. */
const RESUME_CHECK_INTERVAL_MS = 10 * 60_000;
/** How long an update that was put off stays quiet. */
const DISMISS_COOLDOWN_MS = 24 * 60 * 60_000;

/** NaN when nothing usable is stored. */
const readNumber = async (key: string) =>
  Number.parseFloat((await storage.getItem(key).catch(() => null)) ?? '');

/** What can't be stored is let go: at worst the user is asked once more. */
const write = (texts: Record<string, number>) =>
  storage
    .multiSet(Object.entries(texts).map(([key, value]) => [key, String(value)] as const))
    .catch(() => undefined);

export const getLastCheckAt = async (): Promise<number> => (await readNumber(LAST_CHECK_KEY)) || 0;

export const setLastCheckAt = (now = Date.now()): Promise<void> => write({ [LAST_CHECK_KEY]: now });

async function hasPassed(intervalMs: number, now: number): Promise<boolean> {
  const last = await getLastCheckAt();
  // A last check in the future means that the device's clock was set back.
  return last === 0 || now - last >= intervalMs || now < last;
}

export const shouldRunRoutineCheck = (now = Date.now()) => hasPassed(ROUTINE_CHECK_INTERVAL_MS, now);
export const shouldRunResumeCheck = (now = Date.now()) => hasPassed(RESUME_CHECK_INTERVAL_MS, now);

export const recordDismiss = (versionCode: number, now = Date.now()): Promise<void> =>
  write({ [DISMISSED_CODE_KEY]: versionCode, [DISMISSED_AT_KEY]: now });

export async function isDismissedForVersion(versionCode: number, now = Date.now()): Promise<boolean> {
  const [code, at] = await Promise.all([readNumber(DISMISSED_CODE_KEY), readNumber(DISMISSED_AT_KEY)]);
  return code === versionCode && now - at < DISMISS_COOLDOWN_MS;
}

/** The build that is installed as soon as the user allows it. Stored, for many systems end the app when he does. */
export const getWaitingBuild = (): Promise<number> => readNumber(WAITING_CODE_KEY);

/** 0: none. */
export const setWaitingBuild = (versionCode: number): Promise<void> =>
  write({ [WAITING_CODE_KEY]: versionCode });
