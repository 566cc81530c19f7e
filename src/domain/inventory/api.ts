import { apiClient } from '@/server/http/client';
import { idempotencyHeadersForKey } from '@/server/http/idempotency';
import { apiPath } from '@/server/http/path';
import { unwrapList, unwrapPaginated } from '@/utils/serverValues';
import { readMaterial } from './readMaterial';
import { readMovement } from './readMovement';
import type { NewRawMaterial, RawMaterial, StockAdjustRequest } from './types';

/** `key`: one for what the user meant once, so that the same write sent again counts once. */
const asWrite = (key?: string) => ({ headers: idempotencyHeadersForKey(key) });

/** In place of the server a hotspot may answer, with its sign-in page: that is no empty stock. */
function replyOf({ data }: { data: unknown }): object {
  if (typeof data !== 'object' || data === null) throw new Error('No answer of the server');
  return data;
}

async function readMovements(path: string, { page = 1, type }: { page?: number; type?: string }) {
  const params = { limit: 20, page, type };
  const reply = unwrapPaginated(replyOf(await apiClient.get(path, { params, timeout: 15_000 })), page);
  return { ...reply, items: reply.items.map(readMovement) };
}

/** The restaurant's ingredients and their stock. Writes wait on the device while there is no network. */
export const rawMaterialAPI = {
  /** All of them: lists, searches, counts and pickers take from one answer. */
  getRawMaterials: async (): Promise<RawMaterial[]> => {
    const options = { params: { limit: 2000 }, timeout: 15_000 };
    return unwrapList(replyOf(await apiClient.get('/raw-materials', options))).map(readMaterial);
  },
  createRawMaterial: (body: NewRawMaterial, key?: string) =>
    apiClient.post('/raw-materials', body, asWrite(key)),
  updateRawMaterial: (id: string, body: Partial<RawMaterial>, key?: string) =>
    apiClient.put(apiPath`/raw-materials/${id}`, body, asWrite(key)),
  deleteRawMaterial: (id: string, key?: string) =>
    apiClient.delete(apiPath`/raw-materials/${id}`, asWrite(key)),
  adjustStock: (id: string, body: StockAdjustRequest, key?: string) =>
    apiClient.post(apiPath`/raw-materials/${id}/adjust-stock`, body, asWrite(key)),
  getStockTransactions: (id: string, page?: number) =>
    readMovements(apiPath`/raw-materials/${id}/transactions`, { page }),
  getAllStockTransactions: (query: { page?: number; type?: string }) =>
    readMovements('/raw-materials/transactions/all', query),
  getUsageReport: (days: number) =>
    apiClient.get('/raw-materials/reports/usage', { params: { days }, timeout: 15_000 }),
};
