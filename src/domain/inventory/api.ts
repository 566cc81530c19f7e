import { apiClient } from '@/server/http/client';
import { asWrite } from '@/server/http/idempotency';
import { apiPath } from '@/server/http/path';
import { expectList, unwrapOne, unwrapPaginated } from '@/utils/serverValues';
import { readMaterial } from './readMaterial';
import { readMovement } from './readMovement';
import type { NewRawMaterial, RawMaterial, StockAdjustRequest } from './types';

async function readMovements(path: string, { page = 1, type }: { page?: number; type?: string }) {
  const params = { limit: 20, page, type };
  const { data } = await apiClient.get(path, { params, timeout: 15_000 });
  const reply = unwrapPaginated(data, page);
  return { ...reply, items: reply.items.map(readMovement) };
}

export const rawMaterialAPI = {
  /** All ingredients with one request: every list, search and picker uses its reply. */
  getRawMaterials: async (): Promise<RawMaterial[]> => {
    const options = { params: { limit: 2000 }, timeout: 15_000 };
    return expectList((await apiClient.get('/raw-materials', options)).data).map(readMaterial);
  },
  getRawMaterial: async (id: string): Promise<RawMaterial> =>
    readMaterial(unwrapOne((await apiClient.get(apiPath`/raw-materials/${id}`, { timeout: 12_000 })).data)),
  createRawMaterial: (body: NewRawMaterial, key?: string) =>
    apiClient.post('/raw-materials', body, asWrite(key)),
  updateRawMaterial: (id: string, body: Partial<RawMaterial>, key?: string, seen?: RawMaterial) =>
    apiClient.put(apiPath`/raw-materials/${id}`, body, asWrite(key, { __seen: seen })),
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
