import axios from 'axios';
import { getApiBaseURL, getDefaultApiBaseUrl } from '@/server/http/baseUrl';
import { isRecord, textOf, type UnknownRecord } from '@/utils/serverValues';

/** The newest build, as the server publishes it. */
export interface RemoteAppVersion {
  latestVersionCode: number;
  latestVersionName: string;
  /** Older builds have to be updated before anybody works on with them. */
  minimumSupportedVersion: number;
  forceUpdate: boolean;
  apkUrl: string;
  /** YYYY-MM-DD. */
  releaseDate?: string;
  releaseNotes: readonly string[];
  /** 64 hexadecimal digits in lower case. */
  apkSha256?: string;
  apkBytes?: number;
}

const TIMEOUT_MS = 12_000;

/**
 * Asks the server for the newest build; null when it names none. It doesn't use the app's own client, which waits for a
 * session: a build that is too old to sign in with must still learn of the update.
 */
export async function fetchRemoteAppVersion(): Promise<RemoteAppVersion | null> {
  const base = (getApiBaseURL() || getDefaultApiBaseUrl()).replace(/\/+$/, '');
  try {
    const { data: body } = await axios.get<unknown>(`${base}/app/version?t=${Date.now()}`, {
      headers: { Accept: 'application/json', 'Cache-Control': 'no-cache' },
      timeout: TIMEOUT_MS,
    });
    const payload = isRecord(body) && isRecord(body.data) ? body.data : body;
    return isRecord(payload) ? normalizePayload(payload, base) : null;
  } catch {
    return null;
  }
}

/** A positive whole number, else 0. */
function parseCode(value: unknown): number {
  const code = typeof value === 'number' || typeof value === 'string' ? Number(value) : 0;
  return Number.isFinite(code) && code > 0 ? Math.floor(code) : 0;
}

/** Null when the server names no build, or no package that is safe to install. `base`: the address of that server. */
export function normalizePayload(payload: UnknownRecord, base: string): RemoteAppVersion | null {
  const firstCode = (...names: string[]) => names.map((name) => parseCode(payload[name])).find(Boolean) ?? 0;
  const latestVersionCode = firstCode('latestVersionCode', 'versionCode');
  const apkUrl = textOf(payload.apkUrl) || textOf(payload.downloadUrl);
  if (!latestVersionCode || !isSafeSource(apkUrl, base)) return null;
  const name = textOf(payload.latestVersionName ?? payload.latestVersion ?? payload.version);
  return {
    latestVersionCode,
    latestVersionName: name || `build ${latestVersionCode}`,
    minimumSupportedVersion:
      firstCode('minimumSupportedVersion', 'minimumSupportedVersionCode', 'minimumVersionCode') || 1,
    forceUpdate: !/^(|0|false|no)$/i.test(textOf(payload.forceUpdate)),
    apkUrl,
    releaseDate: textOf(payload.releaseDate).slice(0, 10) || undefined,
    releaseNotes: parseNotes(payload.releaseNotes),
    apkSha256: textOf(payload.apkSha256).toLowerCase() || undefined,
    apkBytes: parseCode(payload.apkBytes) || undefined,
  };
}

const parseNotes = (notes: unknown): string[] =>
  (Array.isArray(notes) ? notes : [notes]).map(textOf).filter(Boolean);

/**
 * Without encryption, anybody on the restaurant's Wi-Fi could swap the package on its way. It is accepted only from a server
 * that has no encryption itself.
 */
const isSafeSource = (url: string, base: string) =>
  /^https:\/\//i.test(url) || (/^http:\/\//i.test(url) && /^http:\/\//i.test(base));
