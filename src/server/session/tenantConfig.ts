import axios from 'axios';
import { storage } from '@/platform/storage';
import { getTenantRegistryBaseUrl, normalizeApiBaseUrl } from '@/server/http/baseUrl';
import { getErrorMessage, getServerMessage } from '@/server/http/errors';
import { askTwice } from '@/utils/askTwice';
import { parseJson } from '@/utils/parseJson';
import { isRecord, readText, type UnknownRecord, unwrapData } from '@/utils/serverValues';

const TENANT_CONFIG_KEY = 'tenant_config';

/** The server of one restaurant. Only multi-tenant mode stores one. */
interface TenantConfig {
  restaurantId: string | null;
  apiBaseUrl: string;
  name: string;
  restaurantCode: string;
  features: UnknownRecord;
  /** In older configurations, in place of the code. */
  tenantId?: unknown;
}

const readStored = () => askTwice(() => storage.getItem(TENANT_CONFIG_KEY));

let configJson: string | null = null;
/** A start waits for this: else the stored session would seem to be another restaurant's. */
export const tenantConfigIsRead = readStored().then(
  (text) => (configJson ??= text),
  () => undefined,
);

function parse(text: string | null): TenantConfig | null {
  const config = parseJson(text);
  return isRecord(config) ? (config as unknown as TenantConfig) : null;
}

/** Answers from memory; null until `tenantConfigIsRead`. */
export function getStoredTenantConfigSync(): TenantConfig | null {
  return parse(configJson);
}

export async function getStoredTenantConfig(): Promise<TenantConfig | null> {
  return parse(await readStored());
}

async function setStoredTenantConfig(config: TenantConfig): Promise<void> {
  configJson = JSON.stringify(config);
  await storage.setItem(TENANT_CONFIG_KEY, configJson);
}

/** Asks the registry which server serves a restaurant code. Rejects with a sentence for the user. */
export async function fetchAndStoreTenantConfig(restaurantCode: string): Promise<TenantConfig> {
  const code = restaurantCode.trim();
  if (!code) throw new Error('Restaurant code is required');

  const reply = await askRegistry(code);
  if (reply.success === false) throw new Error(String(reply.message || 'Tenant init failed'));
  const apiBaseUrl = normalizeApiBaseUrl(reply.apiBaseUrl);
  if (!apiBaseUrl) throw new Error('Invalid tenant response: missing apiBaseUrl');

  const config: TenantConfig = {
    restaurantId: reply.restaurantId ? String(reply.restaurantId) : null,
    apiBaseUrl,
    name: readText(reply.name),
    restaurantCode: code.toUpperCase(),
    features: isRecord(reply.features) ? reply.features : {},
  };
  await setStoredTenantConfig(config);
  return config;
}

/** Not through the app's own client: nobody is signed in and the registry is no part of the restaurant's server. */
async function askRegistry(restaurantCode: string): Promise<UnknownRecord> {
  try {
    const url = `${getTenantRegistryBaseUrl().replace(/\/+$/, '')}/tenant/init`;
    const { data } = await axios.post(url, { restaurantCode }, { timeout: 15_000 });
    const reply = unwrapData(data);
    return isRecord(reply) ? reply : {};
  } catch (error) {
    throw new Error(
      getServerMessage(error) ||
        detailsOf(error) ||
        getErrorMessage(error) ||
        'Could not reach restaurant server',
    );
  }
}

function detailsOf(error: unknown): string {
  const body: unknown = axios.isAxiosError(error) ? error.response?.data : null;
  const details = isRecord(body) && Array.isArray(body.details) ? body.details : [];
  return details
    .map((detail) => readText(detail?.message))
    .filter(Boolean)
    .join('. ');
}
