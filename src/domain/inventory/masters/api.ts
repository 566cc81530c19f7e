import { apiClient } from '@/server/http/client';
import { asWrite } from '@/server/http/idempotency';
import { apiPath } from '@/server/http/path';
import { entityId } from '@/utils/ids';
import { formatDecimal, readFlag, type UnknownRecord, unwrapList, unwrapOne } from '@/utils/serverValues';
import { readFound, readPreset, readStatus, readUnlinked } from './readLibrary';
import { type InventoryMasterRecord, readDashboard, readHsnCode, readMaster } from './readRecords';

async function read(path: string, timeout: number, params?: object): Promise<unknown> {
  return (await apiClient.get(path, { params, timeout })).data;
}

const LIBRARY = '/inventory-masters/library';

/** Masters are lists of choices (categories, units, taxes …); the platform's library has them ready, with ingredients. */
export const inventoryMastersAPI = {
  dashboard: async () => readDashboard(unwrapOne(await read('/inventory-masters/dashboard', 20_000))),
  seed: (key?: string) => apiClient.post('/inventory-masters/seed', {}, asWrite(key)),
  list: async (type: string, activeOnly = true) => {
    const params = { activeOnly: String(activeOnly) };
    const records = unwrapList(await read(apiPath`/inventory-masters/${type}`, 15_000, params));
    return records.map((record) => readMaster(type, record));
  },
  get: async (type: string, id: string) => {
    const record = unwrapOne(await read(apiPath`/inventory-masters/${type}/${id}`, 12_000));
    // Don't let a form open without its record: saving it would clear all fields.
    if (!entityId(record)) throw new Error('The server sent no record.');
    return readMaster(type, record);
  },
  create: (type: string, body: object, key?: string) =>
    apiClient.post(apiPath`/inventory-masters/${type}`, body, asWrite(key)),
  update: (type: string, id: string, body: object, key?: string, seen?: InventoryMasterRecord) =>
    apiClient.put(apiPath`/inventory-masters/${type}/${id}`, body, asWrite(key, { __seen: seen })),
  deactivate: (type: string, id: string, key?: string) =>
    apiClient.delete(apiPath`/inventory-masters/${type}/${id}`, asWrite(key)),
  hsnCodes: async (q = '') =>
    unwrapList(await read('/inventory-masters/hsn-codes', 15_000, q ? { q } : undefined)).map(readHsnCode),

  libraryStatus: async () => readStatus(unwrapOne(await read(`${LIBRARY}/status`, 15_000))),
  libraryPresets: async () => unwrapList(await read(`${LIBRARY}/presets`, 15_000)).map(readPreset),
  libraryPreview: async (businessType: string) => {
    const preview = unwrapOne(await read(`${LIBRARY}/preview`, 15_000, { businessType }));
    return { categoryCount: formatDecimal(preview?.categoryCount) };
  },
  searchLibrary: async (q: string, limit: number) =>
    readFound(unwrapOne(await read(`${LIBRARY}/search`, 10_000, { q, limit }))),
  unlinkedIngredients: async (limit: number) =>
    readUnlinked(unwrapOne(await read(`${LIBRARY}/unlinked`, 20_000, { limit }))),
  installLibrary: async (body: LibraryInstall, key?: string) => {
    const { data } = await apiClient.post(`${LIBRARY}/install`, body, asWrite(key, { timeout: 120_000 }));
    const { alreadyInstalled, mastersOnly, ingredientsCreated } = recordIn(data);
    return {
      alreadyInstalled: readFlag(alreadyInstalled) === true,
      mastersOnly: readFlag(mastersOnly) === true,
      ingredientsCreated: formatDecimal(ingredientsCreated),
    };
  },
  importSelectedLibraryIngredients: async (libraryKeys: readonly string[], key?: string) => {
    const { data } = await apiClient.post(
      `${LIBRARY}/import-selected`,
      { libraryKeys },
      asWrite(key, { timeout: 60_000 }),
    );
    return { createdIngredients: formatDecimal(recordIn(data).createdIngredients) };
  },
  applyLibraryBatch: async (rawMaterialIds: readonly string[], key?: string) => {
    const { data } = await apiClient.post(
      `${LIBRARY}/apply-batch`,
      { rawMaterialIds },
      asWrite(key, { timeout: 60_000 }),
    );
    const { applied, skipped } = recordIn(data);
    return { applied: formatDecimal(applied), skipped: formatDecimal(skipped) };
  },
};

const recordIn = (body: unknown): UnknownRecord => unwrapOne(body) ?? {};

export interface LibraryInstall {
  businessType: string;
  /** Installs again what is there already. */
  force: boolean;
  /** The restaurant's ingredients stay as they are. */
  skipIngredients: true;
}
