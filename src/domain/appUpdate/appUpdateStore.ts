import { create } from 'zustand';
import { isPlayStoreDistribution } from '@/domain/support/contacts';
import { files } from '@/platform/files';
import {
  type ApkDownloadController,
  type ApkDownloadProgress,
  apkDestUri,
  messageOf,
  startApkDownload,
} from './apkDownload';
import {
  canInstallPackages,
  isApkInstallerAvailable,
  launchApkInstaller,
  openInstallPermissionSettings,
} from './apkInstaller';
import {
  getWaitingBuild,
  isDismissedForVersion,
  recordDismiss,
  setLastCheckAt,
  setWaitingBuild,
  shouldRunResumeCheck,
  shouldRunRoutineCheck,
} from './checkTimes';
import { evaluateUpdateDecision, getLocalVersionCode, type UpdateDecision } from './decision';
import { fetchRemoteAppVersion, type RemoteAppVersion } from './remoteVersion';
import { logAppUpdateEvent } from './updateEvents';

interface AppUpdateState {
  checking: boolean;
  decision: UpdateDecision;
  /** The user hasn't put the decision off. */
  isVisible: boolean;
  /** The latest check demands the update: nobody works on with this build. */
  isForceInEffect: boolean;
  download: ApkDownloadProgress;
  /** An install run is under way. */
  busy: boolean;
}

export type UpdateCheckResult =
  | { status: 'available'; kind: 'optional' | 'force'; localCode: number; remoteCode: number }
  | { status: 'up_to_date'; localCode: number; remoteCode: number }
  | { status: 'unavailable' }
  | { status: 'skipped' };

const NO_DOWNLOAD: ApkDownloadProgress = { phase: 'idle', progressPct: 0 };
const NOTHING = { decision: { kind: 'none' }, isVisible: false, isForceInEffect: false } as const;

export const useAppUpdateStore = create<AppUpdateState>()(() => ({
  ...NOTHING,
  checking: false,
  download: NO_DOWNLOAD,
  busy: false,
}));

const { getState: state, setState: set } = useAppUpdateStore;

const PERMISSION_HINT = 'Turn on "Allow from this source", then come back — install continues automatically.';

// -------------------------------------------------------------------------------------------------------------- a check

/**
 * Who asks for the check: "forced" the start of the app or its user, "routine" the clock, "resume" the return to the app.
 */
export type CheckTrigger = 'forced' | 'routine' | 'resume';

const isDue: Record<CheckTrigger, () => Promise<boolean>> = {
  forced: async () => true,
  routine: () => shouldRunRoutineCheck(),
  resume: () => shouldRunResumeCheck(),
};

/** Asks the server for a newer build and decides what to show. Never rejects. */
export async function checkForUpdate(
  trigger: CheckTrigger,
  { autoDownload = false } = {},
): Promise<UpdateCheckResult> {
  if (isPlayStoreDistribution()) return { status: 'skipped' };
  if (!(await isDue[trigger]())) return { status: 'skipped' };
  set({ checking: true });
  void logAppUpdateEvent('update_check_started');
  try {
    const remote = await fetchRemoteAppVersion();
    await setLastCheckAt();
    if (!remote) {
      set({ isForceInEffect: false });
      return { status: 'unavailable' };
    }
    return await decide(remote, trigger, autoDownload);
  } finally {
    set({ checking: false });
  }
}

async function decide(
  remote: RemoteAppVersion,
  trigger: CheckTrigger,
  autoDownload: boolean,
): Promise<UpdateCheckResult> {
  const codes = { localCode: getLocalVersionCode(), remoteCode: remote.latestVersionCode };
  const latestVersionCode = codes.remoteCode;
  const decision = evaluateUpdateDecision(remote, codes.localCode);
  if (decision.kind === 'none') {
    set(NOTHING);
    return { status: 'up_to_date', ...codes };
  }
  void logAppUpdateEvent('update_available', { latestVersionCode });
  if (decision.kind === 'force') {
    void logAppUpdateEvent('force_update_triggered', { latestVersionCode, reason: decision.reason });
  } else if (trigger !== 'forced' && (await isDismissedForVersion(latestVersionCode))) {
    set(NOTHING);
    return { status: 'skipped' };
  }
  // The dialog opens anew: it doesn't begin with how an earlier download ended.
  if (!state().isVisible && !run) set({ download: NO_DOWNLOAD });
  set({ decision, isVisible: true, isForceInEffect: decision.kind === 'force' });
  if (autoDownload) void installUpdate();
  return { status: 'available', kind: decision.kind, ...codes };
}

/** The user puts an optional update off. A download under way goes on out of sight. */
export async function putOffUpdate(): Promise<void> {
  const { decision } = state();
  set({ isVisible: false, ...(!run && { download: NO_DOWNLOAD }) });
  await setWaitingBuild(0);
  if (decision.kind !== 'optional') return;
  const { latestVersionCode } = decision.remote;
  await recordDismiss(latestVersionCode);
  void logAppUpdateEvent('update_skipped', { latestVersionCode });
}

// --------------------------------------------------------------------------------------------------------- an install run

interface InstallRun {
  versionCode: number;
  controller: ApkDownloadController;
  done: Promise<void>;
}

let run: InstallRun | null = null;
/** Counts the runs: when a newer one has begun, an older one no longer changes what is shown. */
let runs = 0;

/**
 * Downloads the offered build and opens Android's installer. A second call for the same build joins the first. Never
 * rejects.
 */
export function installUpdate(): Promise<void> {
  const { decision } = state();
  if (decision.kind === 'none') return Promise.resolve();
  if (!isApkInstallerAvailable()) {
    const error = 'In-app install is only available on Android.';
    set({ download: { phase: 'failed', progressPct: 0, error } });
    return Promise.resolve();
  }
  if (run?.versionCode === decision.remote.latestVersionCode) return run.done;
  void run?.controller.pause();
  run = startRun(decision.remote);
  return run.done;
}

function startRun({ latestVersionCode, apkUrl, apkBytes, apkSha256 }: RemoteAppVersion): InstallRun {
  runs += 1;
  const own = runs;
  const show = (change: Partial<AppUpdateState>) => {
    if (own === runs) set(change);
  };
  show({ busy: true, download: NO_DOWNLOAD });
  void logAppUpdateEvent('update_download_started', { latestVersionCode });
  const { controller, result } = startApkDownload({
    url: apkUrl,
    versionCode: latestVersionCode,
    expectedBytes: apkBytes,
    expectedSha256: apkSha256,
    onProgress: (download) => show({ download }),
  });

  async function finish() {
    try {
      const fileUri = await result;
      if (own !== runs) return;
      void logAppUpdateEvent('update_download_completed', { latestVersionCode });
      if (await isStillOffered(latestVersionCode)) await openInstaller(fileUri, latestVersionCode);
      else show({ download: NO_DOWNLOAD });
    } catch (error) {
      void logAppUpdateEvent('update_install_failed', { latestVersionCode, message: messageOf(error) });
    } finally {
      if (own === runs) run = null;
      show({ busy: false });
    }
  }
  return { versionCode: latestVersionCode, controller, done: finish() };
}

/** A build may be withdrawn, for a fault, while devices load it. If the server doesn't answer, the last check counts. */
async function isStillOffered(versionCode: number): Promise<boolean> {
  const remote = await fetchRemoteAppVersion();
  if (remote) {
    const decision = evaluateUpdateDecision(remote, getLocalVersionCode());
    set(decision.kind === 'none' ? NOTHING : { decision, isForceInEffect: decision.kind === 'force' });
  }
  const { decision } = state();
  return decision.kind !== 'none' && decision.remote.latestVersionCode === versionCode;
}

async function openInstaller(fileUri: string, latestVersionCode: number): Promise<void> {
  const tell = (error: string) => set({ download: { phase: 'completed', progressPct: 100, fileUri, error } });
  const isAllowed = await canInstallPackages();
  await setWaitingBuild(isAllowed ? 0 : latestVersionCode);
  if (!isAllowed) {
    // Shown before the settings page opens: if it doesn't open, the user still reads what to look for.
    tell(PERMISSION_HINT);
    return openInstallPermissionSettings();
  }
  void logAppUpdateEvent('update_install_started', { latestVersionCode });
  await launchApkInstaller(fileUri).catch((error) => {
    tell(messageOf(error));
    throw error;
  });
}

export const pauseDownload = () => run?.controller.pause();
export const resumeDownload = () => run?.controller.resume();

/**
 * Goes on with an install that waited for the user's permission: when he comes back from the system's settings, or at the
 * next start if the system ended the app meanwhile.
 */
export async function continueAllowedInstall(): Promise<void> {
  // The run that opened the settings may not have ended yet: `installUpdate` would join it instead of beginning anew.
  await run?.done;
  const { decision } = state();
  if (decision.kind === 'none' || (await getWaitingBuild()) !== decision.remote.latestVersionCode) return;
  if (await canInstallPackages()) await installUpdate();
}

/** Deletes the downloaded package of the build that is running now: it is installed. */
export async function removeInstalledPackage(): Promise<void> {
  await files.remove(apkDestUri(getLocalVersionCode())).catch(() => undefined);
}
