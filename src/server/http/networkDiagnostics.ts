/*
 * Keeps a short history of requests in memory, each joined with the state of the network at that
 * time. The network state arrives separately and is held until the next one replaces it, so a
 * request recorded before the first snapshot has null in its network fields. Readers get a copy of
 * the list.
 */
import { appInfo } from '@/platform/appInfo';
import type { NetworkSnapshot } from '@/server/offline/network';

const RING_SIZE = 80;

interface NetworkRequestDiag {
  requestId: string;
  method: string;
  path: string;
  /** Null when the server did not answer. */
  status: number | null;
  latencyMs: number | null;
  retryCount: 0 | 1;
  /** True for the second try after a token refresh. */
  refreshTriggered: boolean;
  failureReason: string | null;
  networkType: string | null;
  isWifi: boolean | null;
  isCellular: boolean | null;
  isConnected: boolean | null;
  isInternetReachable: boolean | null;
  androidVersion: string;
  at: number;
}

type NetworkRequestDiagInput = Pick<
  NetworkRequestDiag,
  'status' | 'latencyMs' | 'retryCount' | 'refreshTriggered' | 'failureReason'
> & { requestId?: string; method?: string; url?: string };

const ring: NetworkRequestDiag[] = [];
let lastSnapshot: NetworkSnapshot | null = null;

/** The network that later requests are recorded with. */
export function rememberNetworkSnapshot(snapshot: NetworkSnapshot): void {
  lastSnapshot = snapshot;
}

/** The newest 80 requests, oldest first. */
export function getRecentNetworkDiagnostics(): NetworkRequestDiag[] {
  // The copy keeps callers from reordering or emptying the ring, but the entries themselves are
  // shared.
  return [...ring];
}

export function recordNetworkRequestDiag(input: NetworkRequestDiagInput): void {
  // Snapshot values are copied into the entry, so a later change of network leaves older entries
  // as they were.
  ring.push({
    requestId: (input.requestId || 'unknown').slice(0, 64),
    method: (input.method || 'GET').toUpperCase(),
    path: pathOf(input.url ?? ''),
    status: input.status,
    latencyMs: input.latencyMs,
    retryCount: input.retryCount,
    refreshTriggered: input.refreshTriggered,
    failureReason: input.failureReason?.slice(0, 120) ?? null,
    networkType: lastSnapshot?.type ?? null,
    isWifi: lastSnapshot?.isWifi ?? null,
    isCellular: lastSnapshot?.isCellular ?? null,
    isConnected: lastSnapshot?.isConnected ?? null,
    isInternetReachable: lastSnapshot?.isInternetReachable ?? null,
    androidVersion: String(appInfo.apiLevel),
    at: Date.now(),
  });
  // Each call adds one entry, so removing one is enough: the 81st pushes out the oldest.
  if (ring.length > RING_SIZE) ring.shift();
}

function pathOf(url: string): string {
  // The query is dropped: "/orders?page=2" becomes "/orders". An absolute address also loses its
  // scheme and host, and "/" stands in when nothing remains.
  const path = url.split('?', 1)[0] ?? '';
  return /^http/i.test(path) ? path.replace(/^https?:\/\/[^/]*/i, '') || '/' : path;
}
