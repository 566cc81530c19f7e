import { secureStore } from '@/platform/secureStore';
import { askTwice } from '@/utils/askTwice';
import { parseJson } from '@/utils/parseJson';
import { membersOf, readText } from '@/utils/serverValues';
import { withTimeout } from '@/utils/withTimeout';
import { loadCachedUser, persistCachedUserJson } from './cachedUser';
import { recallServerTime } from './serverClock';
import { tenantConfigIsRead } from './tenantConfig';

const ACCESS_KEY = 'tavolex_secure_access_v1';
const REFRESH_KEY = 'tavolex_secure_refresh_v1';
const TENANT_BINDING_KEY = 'tavolex_secure_tenant_bind_v1';
const SESSION_META_KEY = 'tavolex_secure_session_meta_v1';

/** The server that a session belongs to. */
export interface TenantBinding {
  tenantKey: string | null;
  apiBaseUrl: string | null;
}

interface PersistedTokens extends TenantBinding {
  accessToken: string | null;
  refreshToken: string | null;
  sessionMetaRaw: string | null;
}

const NOTHING: PersistedTokens = {
  accessToken: null,
  refreshToken: null,
  tenantKey: null,
  apiBaseUrl: null,
  sessionMetaRaw: null,
};

let memory: PersistedTokens = NOTHING;
let saving: Promise<void> = Promise.resolve();

/** The tokens as every request reads them. Only the session manager writes them. */
export function getPersistedMemoryTokens(): PersistedTokens {
  return memory;
}

/** A store that takes longer doesn't answer at all. */
const READ_WITHIN_MS = 5_000;

/**
 * Reads the stored session and the cached user into memory; what cannot be read counts as not stored. Rejects when the
 * device doesn't answer.
 */
export async function hydratePersistedTokens(): Promise<void> {
  const reading = Promise.all([
    readSecureSnapshot(),
    read(TENANT_BINDING_KEY),
    loadCachedUser(),
    recallServerTime(),
    tenantConfigIsRead,
  ]);
  const noAnswer = () => new Error('The device store does not answer');
  const [stored, binding] = await withTimeout(reading, READ_WITHIN_MS, noAnswer);
  setPersistedMemoryTokens({ ...stored, ...parseBinding(binding) });
}

/** What the secure store holds once nothing is being written; memory stays as it is. */
export async function readSecureSnapshot(): Promise<
  Pick<PersistedTokens, 'accessToken' | 'refreshToken' | 'sessionMetaRaw'>
> {
  await saving;
  const [accessToken, refreshToken, sessionMetaRaw] = await Promise.all(
    [ACCESS_KEY, REFRESH_KEY, SESSION_META_KEY].map(read),
  );
  return {
    accessToken: accessToken ?? null,
    refreshToken: refreshToken ?? null,
    sessionMetaRaw: sessionMetaRaw ?? null,
  };
}

/** Changes the tokens in memory only; what is not given stays as it is. */
export function setPersistedMemoryTokens(session: Partial<PersistedTokens>): void {
  const next = { ...memory, ...session };
  memory = {
    accessToken: clean(next.accessToken),
    refreshToken: clean(next.refreshToken),
    tenantKey: clean(next.tenantKey),
    apiBaseUrl: clean(next.apiBaseUrl),
    sessionMetaRaw: clean(next.sessionMetaRaw),
  };
}

/** In memory at once, so that the next request carries the new token; rejects when the device fails to store it. */
export async function persistSessionTokens(session: Partial<PersistedTokens>): Promise<void> {
  setPersistedMemoryTokens(session);
  await save();
}

/** Forgets the session and the user, in memory and on the device. */
export async function clearPersistedSession(): Promise<void> {
  memory = NOTHING;
  await Promise.all([save(), persistCachedUserJson(null).catch(() => undefined)]);
}

/** Writes run one after another, and each stores what memory holds by then: after the last one both are the same. */
function save(): Promise<void> {
  const saved = saving.then(writeMemory);
  saving = saved.catch(() => undefined);
  return saved;
}

/** The order matters: wherever the app is closed in between, the device holds a session that can go on, or none. */
async function writeMemory(): Promise<void> {
  const { accessToken, refreshToken, tenantKey, apiBaseUrl, sessionMetaRaw } = memory;
  // First: the old refresh token is worthless by now, and with the new one all others can be fetched again.
  await write(REFRESH_KEY, refreshToken);
  await Promise.all([
    write(ACCESS_KEY, accessToken),
    write(TENANT_BINDING_KEY, tenantKey || apiBaseUrl ? JSON.stringify({ tenantKey, apiBaseUrl }) : null),
  ]);
  // Last: its generation must never be ahead of the stored tokens.
  await write(SESSION_META_KEY, sessionMetaRaw);
}

const read = (key: string): Promise<string | null> => askTwice(() => secureStore.get(key)).catch(() => null);

/** A deletion that fails must not keep anybody from signing out. */
function write(key: string, text: string | null): Promise<void> {
  return text ? secureStore.set(key, text) : secureStore.remove(key).catch(() => undefined);
}

function clean(text: string | null | undefined): string | null {
  return text && text !== 'undefined' ? text : null;
}

function parseBinding(text: string | null): TenantBinding {
  const { tenantKey, apiBaseUrl } = membersOf(parseJson(text));
  return { tenantKey: readText(tenantKey) || null, apiBaseUrl: readText(apiBaseUrl) || null };
}
