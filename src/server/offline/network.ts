import { network } from '@/platform/network';
import type { NetworkState } from '@/platform/types';
import { isRecord } from '@/utils/serverValues';

export interface NetworkSnapshot {
  online: boolean;
  isConnected: boolean | null;
  isInternetReachable: boolean | null;
  /** "wifi", "cellular" …, "unknown" when the device tells none. */
  type: string;
  isWifi: boolean;
  isCellular: boolean;
  details: Record<string, unknown> | null;
}

type KnownState = Partial<NetworkState> | null | undefined;

/** Only a device that says it is not connected is offline; what it thinks of the internet behind never decides. */
export function isNetStateOnline(state: KnownState): boolean {
  return state?.isConnected !== false;
}

export function snapshotFromNetState(state: KnownState): NetworkSnapshot {
  const type = state?.type || 'unknown';
  return {
    online: isNetStateOnline(state),
    isConnected: state?.isConnected ?? null,
    isInternetReachable: state?.isInternetReachable ?? null,
    type,
    isWifi: type === 'wifi',
    isCellular: type === 'cellular',
    details: isRecord(state?.details) ? state.details : null,
  };
}

let configured = false;
let latest: NetworkState | null = null;

/** Follows the device's network state from the first call on, for the life of the app. */
export function configureNetworkReachability(): void {
  if (configured) return;
  configured = true;
  ignoreFailure(() => network.configure());
  ignoreFailure(() => network.subscribe((state) => (latest = state)));
  void readState().catch(() => undefined);
}

/** The present state; asks the device only while none is known. A change that arrives meanwhile is newer and wins. */
async function readState(): Promise<NetworkState> {
  if (latest) return latest;
  const state = await network.read();
  latest ??= state;
  return latest;
}

/** An unknown network counts as online, so the steps that make it known may fail. */
function ignoreFailure(step: () => void): void {
  try {
    step();
  } catch {}
}

/** Answers at once from the last known state: cheap enough to ask before every write. */
export function getIsOnlineCached(): boolean {
  configureNetworkReachability();
  return isNetStateOnline(latest);
}

export async function getIsOnline(): Promise<boolean> {
  return (await getNetworkSnapshot()).online;
}

export async function getNetworkSnapshot(): Promise<NetworkSnapshot> {
  configureNetworkReachability();
  return snapshotFromNetState(await readState().catch(() => null));
}
