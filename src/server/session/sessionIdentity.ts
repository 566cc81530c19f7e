/*
 * Keeps the one running session in module memory and decides whether new tokens may still be
 * applied to it. Reads hand out copies and changes replace the whole record, so a caller that
 * alters its copy leaves the session as it was. A caller notes the generation, fetches tokens and
 * passes both to the rotation, which refuses them if the number has changed. For storage the
 * record goes out as JSON without tokens and comes back through parsing and restoring.
 */
import { ids } from '@/platform/ids';
import { parseJson } from '@/utils/parseJson';
import { isRecord } from '@/utils/serverValues';

/** The running session. Its tokens change with every refresh; `generation` counts these changes. */
export interface SessionIdentity {
  sessionId: string;
  generation: number;
  tokenVersion: number;
  tenantId: string | null;
  deviceId: string | null;
  apiBaseUrl: string | null;
  issuedAt: number;
  /** Null: the session never runs out by itself. */
  leaseExpiresAt: number | null;
  accessToken: string;
  refreshToken: string | null;
}

type SessionMeta = Omit<SessionIdentity, 'accessToken' | 'refreshToken'>;

interface NewSession {
  accessToken: string;
  refreshToken?: string | null;
  tenantId?: string | null;
  deviceId?: string | null;
  apiBaseUrl?: string | null;
  leaseExpiresAt?: number | null;
  tokenVersion?: number;
}

let identity: SessionIdentity | null = null;

export function createSessionIdentity(session: NewSession): SessionIdentity {
  identity = {
    sessionId: ids.uuid(),
    generation: 1,
    tokenVersion: session.tokenVersion ?? 1,
    tenantId: session.tenantId ?? null,
    deviceId: session.deviceId ?? null,
    apiBaseUrl: session.apiBaseUrl ?? null,
    issuedAt: Date.now(),
    leaseExpiresAt: session.leaseExpiresAt ?? null,
    accessToken: session.accessToken,
    refreshToken: session.refreshToken ?? null,
  };
  return { ...identity };
}

/** Takes new tokens, unless the session has moved on from the expected generation: then null. */
export function rotateSessionTokens(
  expectedGeneration: number,
  tokens: { accessToken: string; refreshToken?: string | null; tokenVersion?: number },
): SessionIdentity | null {
  // Tokens fetched under generation 2 are dropped once the session is at 3, so a late answer can't
  // overwrite newer tokens.
  if (!identity || !assertGeneration(expectedGeneration)) return null;
  // An empty or missing refresh token keeps the old one. Without a given version, generation 3
  // with version 7 becomes 4 with 8.
  identity = {
    ...identity,
    generation: identity.generation + 1,
    tokenVersion: tokens.tokenVersion ?? identity.tokenVersion + 1,
    accessToken: tokens.accessToken,
    refreshToken: tokens.refreshToken || identity.refreshToken,
  };
  return { ...identity };
}

/**
 * Without a session this is false even for 0, the number `getGeneration` then reports; so
 * `rotateTokens` gets null and starts a session.
 */
export function assertGeneration(generation: number): boolean {
  return identity?.generation === generation;
}

export function getSessionIdentity(): SessionIdentity | null {
  return identity && { ...identity };
}

export function getGeneration(): number {
  return identity?.generation ?? 0;
}

/**
 * A lease that ends exactly at `now` has already run out.
 */
export function isLeaseValid(now = Date.now()): boolean {
  return !!identity && (identity.leaseExpiresAt === null || identity.leaseExpiresAt > now);
}

export function clearSessionIdentity(): void {
  identity = null;
}

export function restoreSessionIdentity(restored: SessionIdentity): void {
  identity = { ...restored };
}

/** The identity without its tokens, which are stored under keys of their own. */
export function serializeSessionMeta(session: SessionMeta): string {
  // Picked by name because callers may pass a full identity, as `persistIdentity` does;
  // stringifying `session` itself would write its tokens too.
  const { sessionId, generation, tokenVersion, tenantId, deviceId, apiBaseUrl, issuedAt, leaseExpiresAt } =
    session;
  return JSON.stringify({
    sessionId,
    generation,
    tokenVersion,
    tenantId,
    deviceId,
    apiBaseUrl,
    issuedAt,
    leaseExpiresAt,
  });
}

/** Null for a text that does not describe a session. */
export function parseSessionMeta(text: string | null | undefined): SessionMeta | null {
  const meta = parseJson(text);
  // A generation of 0 passes this check and becomes 1 below, since 0 is what `getGeneration`
  // reports for no session.
  if (!isRecord(meta) || !meta.sessionId || typeof meta.generation !== 'number') return null;
  const textOrNull = (value: unknown) => (value == null ? null : String(value));
  return {
    sessionId: String(meta.sessionId),
    generation: meta.generation || 1,
    tokenVersion: Number(meta.tokenVersion) || 1,
    tenantId: textOrNull(meta.tenantId),
    deviceId: textOrNull(meta.deviceId),
    apiBaseUrl: textOrNull(meta.apiBaseUrl),
    issuedAt: Number(meta.issuedAt) || Date.now(),
    leaseExpiresAt: meta.leaseExpiresAt == null ? null : Number(meta.leaseExpiresAt),
  };
}
