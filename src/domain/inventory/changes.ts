import { getHttpStatus } from '@/server/http/errors';
import { entityId } from '@/utils/ids';
import { unwrapOne } from '@/utils/serverValues';
import { rawMaterialAPI } from './api';
import { hideDeletedMaterial, showSavedMaterial } from './materials';
import { readMaterial } from './readMaterial';
import { refreshStock } from './refreshStock';
import type { NewRawMaterial, RawMaterial, StockAdjustRequest } from './types';

/* Writes of ingredients, for `useWrite`. What waits for the network is shown too (`materials.ts`). */

async function saved(write: Promise<{ data: unknown }>): Promise<RawMaterial | null> {
  const { data } = await write.catch((error) => {
    // The stock on the screen was an older one, or the ingredient is gone.
    if (getHttpStatus(error) !== null) refreshStock();
    throw error;
  });
  const record = unwrapOne(data);
  const material = entityId(record) ? readMaterial(record) : null;
  if (material) showSavedMaterial(material);
  refreshStock();
  return material;
}

export const createMaterial = (body: NewRawMaterial, key?: string) =>
  saved(rawMaterialAPI.createRawMaterial(body, key));

/** Send the changed members alone: a colleague may have set the others meanwhile. */
export const updateMaterial = (id: string, body: Partial<RawMaterial>, key?: string) =>
  saved(rawMaterialAPI.updateRawMaterial(id, body, key));

/** Also records waste: a reduction whose reason is "Expired", "Damaged", "Kitchen waste" or "Spoilage". */
export const adjustStock = (id: string, body: StockAdjustRequest, key?: string) =>
  saved(rawMaterialAPI.adjustStock(id, body, key));

/** One that a colleague has deleted is gone too. */
export async function deleteMaterial(id: string, key?: string): Promise<void> {
  await rawMaterialAPI.deleteRawMaterial(id, key).catch((error) => {
    if (getHttpStatus(error) !== 404) throw error;
  });
  hideDeletedMaterial(id);
  refreshStock();
}
