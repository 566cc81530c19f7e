import { getNativeDeviceId } from '@/platform/deviceId';
import { appAPI } from './api';
import { getLocalVersionCode, getLocalVersionName } from './decision';

export type UpdateEvent =
  | 'update_check_started'
  | 'update_available'
  | 'force_update_triggered'
  | 'update_skipped'
  | 'update_download_started'
  | 'update_download_completed'
  | 'update_install_started'
  | 'update_install_failed';

interface Metadata {
  latestVersionCode?: number;
  reason?: string;
  message?: string;
  phase?: string;
}

const QUIET_MS = 2_000;
const recent = new Set<string>();

/** Tells the server how an update goes; a step that repeats within two seconds is sent once. Never fails. */
export async function logAppUpdateEvent(event: UpdateEvent, metadata?: Metadata): Promise<void> {
  const key = metadata?.phase ? `${event}:${metadata.phase}` : event;
  if (recent.has(key)) return;
  recent.add(key);
  try {
    await appAPI.postUpdateEvent({
      event,
      deviceId: await getNativeDeviceId().catch(() => undefined),
      versionCode: getLocalVersionCode(),
      versionName: getLocalVersionName(),
      latestVersionCode: metadata?.latestVersionCode,
      metadata,
    });
  } catch {
    // A lost report is no loss to the user: it isn't sent again.
  } finally {
    setTimeout(() => recent.delete(key), QUIET_MS);
  }
}
