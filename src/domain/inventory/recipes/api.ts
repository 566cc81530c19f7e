import { apiClient } from '@/server/http/client';
import { asWrite } from '@/server/http/idempotency';
import { apiPath } from '@/server/http/path';
import { entityId, referredId } from '@/utils/ids';
import { formatDecimal, membersOf, unwrapList } from '@/utils/serverValues';
import { readMaterial } from '../readMaterial';
import type { RawMaterial } from '../types';

/** An ingredient of a dish's recipe. */
export interface IngredientMapping {
  _id: string;
  menuItemId: string;
  /** As the server has sent it with the recipe: maybe old, maybe only its id. */
  rawMaterial: RawMaterial;
  /** For one serving, in the ingredient's unit. */
  quantity: number;
}

function readMapping(sent: unknown): IngredientMapping {
  const { menuItem, rawMaterial, quantity } = membersOf(sent);
  return {
    _id: entityId(sent),
    menuItemId: referredId(menuItem),
    rawMaterial: { ...readMaterial(rawMaterial), _id: referredId(rawMaterial) },
    quantity: formatDecimal(quantity),
  };
}

/** Not queued without a network: the requests of one save need each other's replies. */
const asStep = (key: string) => asWrite(key, { __skipOfflineQueue: true });

export const ingredientMappingAPI = {
  getMappingsByMenuItem: async (menuItemId: string): Promise<IngredientMapping[]> => {
    const path = apiPath`/ingredient-mappings/menu-item/${menuItemId}`;
    const { data } = await apiClient.get(path, { timeout: 15_000 });
    return unwrapList(data).map(readMapping);
  },
  getAllMappings: async (): Promise<IngredientMapping[]> => {
    const { data } = await apiClient.get('/ingredient-mappings', { timeout: 20_000 });
    return unwrapList(data).map(readMapping);
  },
  /** For an ingredient that the dish has already, it changes the quantity. */
  createOrUpdateMapping: (
    body: { menuItemId: string; rawMaterialId: string; quantity: number },
    key: string,
  ) => apiClient.post('/ingredient-mappings', body, asStep(key)),
  deleteMapping: (id: string, key: string) =>
    apiClient.delete(apiPath`/ingredient-mappings/${id}`, asStep(key)),
};
