/*
 * Fetches the package of a build into the cache and gives out its address once it has been
 * checked. A package already there is used again if its size was announced and it passes the
 * check; otherwise the old file goes, a new transfer starts and its file is checked the same way.
 * The steps of one call share the progress, the transfer and the pause flag, and the caller hears
 * of them through `onProgress`. A failure is both reported there and thrown from `result`.
 */
import { files } from '@/platform/files';
import { ids } from '@/platform/ids';
import type { Download } from '@/platform/types';

/** How far the download of a build is. */
export interface ApkDownloadProgress {
  phase: 'idle' | 'downloading' | 'paused' | 'completed' | 'failed';
  /** 0 to 100. */
  progressPct: number;
  fileUri?: string;
  /** Why it failed; with "completed" what the user still has to do. */
  error?: string;
}

export interface ApkDownloadController {
  pause(): Promise<void>;
  resume(): Promise<void>;
}

interface Request {
  url: string;
  versionCode: number;
  expectedBytes?: number;
  expectedSha256?: string;
  onProgress(report: ApkDownloadProgress): void;
}

/**
 * In bytes, in either direction, and the limit itself still passes: 300 announced bytes allow up
 * to 4,396.
 */
const SIZE_TOLERANCE = 4_096;
const OF_THE_NETWORK =
  /network|timeout|aborted|failed to connect|unable to resolve|ssl|enotfound|econn|failed to fetch/i;

/** One file for each build. */
export const apkDestUri = (versionCode: number): string =>
  `${files.cacheDir ?? ''}tavolex-update-v${versionCode}.apk`;

export const messageOf = (error: unknown): string =>
  (error instanceof Error ? error.message : String(error ?? '')).trim();

/**
 * Downloads the package (APK) of a build. `result` gives the file when it has passed `validateApkFile`, and stays pending
 * while the download is paused.
 */
export function startApkDownload({ url, versionCode, expectedBytes, expectedSha256, onProgress }: Request): {
  controller: ApkDownloadController;
  result: Promise<string>;
} {
  const fileUri = apkDestUri(versionCode);
  let transfer: Download | null = null;
  let isPaused = false;
  let progressPct = 0;
  const report = (phase: ApkDownloadProgress['phase'], step: Partial<ApkDownloadProgress> = {}) =>
    onProgress({ phase, progressPct, fileUri, ...step });

  // Uses the announced size, else the expected one: 150 of 300 bytes make 50. With neither, it
  // shows at least 5. It stops at 99, since 100 is kept for a finished transfer. While paused, the
  // share is still updated but not reported.
  const follow = (written: number, announced: number) => {
    const total = announced || expectedBytes || 0;
    if (total > 0) progressPct = Math.min(99, Math.round((written / total) * 100));
    else if (written > 0) progressPct = Math.min(95, Math.max(progressPct, 5));
    if (!isPaused) report('downloading');
  };

  async function run(): Promise<string> {
    if (expectedBytes && (await validateApkFile(fileUri, expectedSha256, expectedBytes)).ok) {
      progressPct = 100;
      report('completed');
      return fileUri;
    }
    report('downloading');
    await files.remove(fileUri);
    transfer = files.download(url, fileUri, { onProgress: follow });
    const written = await transfer.result;
    if (!written) throw new Error('Download failed — no file written');
    progressPct = 100;
    // The transfer is over but the check isn't, so "completed" has to wait.
    report('downloading');
    const check = await validateApkFile(written, expectedSha256, expectedBytes);
    if (!check.ok) throw new Error(check.message);
    report('completed', { fileUri: written });
    return written;
  }

  /** Pauses or resumes. If that fails, the download itself stays as it was. */
  const steer = async (pauses: boolean) => {
    // Before the transfer has begun there is nothing to steer, and the call does nothing.
    if (!transfer) return;
    // Set before the wait, so that progress arriving meanwhile follows the new wish. A resume
    // during a slow pause also keeps the late "paused" from being shown.
    isPaused = pauses;
    if (!pauses) report('downloading');
    try {
      await (pauses ? transfer.pause() : transfer.resume());
      if (pauses && isPaused) report('paused');
    } catch (error) {
      report('failed', { error: messageOf(error) || (pauses ? 'Pause failed' : 'Resume failed') });
    }
  };

  return {
    controller: { pause: () => steer(true), resume: () => steer(false) },
    result: run().catch((error) => {
      report('failed', { error: failureText(messageOf(error)) });
      throw error;
    }),
  };
}

function failureText(message: string): string {
  if (!message) return 'Download failed. Please try again.';
  return OF_THE_NETWORK.test(message)
    ? `Download failed (${message}). Stay on Wi‑Fi and try Retry Download.`
    : message;
}

/** Whether a package is whole and the one that was published. */
export async function validateApkFile(
  fileUri: string,
  expectedSha256?: string,
  expectedBytes = 0,
): Promise<{ ok: true } | { ok: false; message: string }> {
  const refused = (message: string) => ({ ok: false, message }) as const;
  const { exists, size } = await files.info(fileUri);
  if (!exists) return refused('APK file not found');
  if (size === 0) return refused('APK file is empty');
  if (expectedBytes > 0 && Math.abs(size - expectedBytes) > SIZE_TOLERANCE) {
    return refused('APK size mismatch — download may be corrupted');
  }
  // The digest comes last, as it has to read the whole file. Only the expected text is lowercased
  // here, so `sha256File` must answer in lower case.
  if (expectedSha256 && (await ids.sha256File(fileUri)) !== expectedSha256.toLowerCase()) {
    return refused('APK checksum does not match the published one');
  }
  return { ok: true };
}
