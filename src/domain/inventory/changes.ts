import { refetchLists } from '@/server/cache/refetchLists';
import { goneIsDone } from '@/server/http/errors';
import { entityId } from '@/utils/ids';
import { unwrapOne } from '@/utils/serverValues';
import { rawMaterialAPI } from './api';
import { showNewMaterial, showStock } from './materials';
import { readMaterial } from './readMaterial';
import { readMovementsFromTheTop, refreshMenuLater } from './refreshStock';
import type { NewRawMaterial, RawMaterial, StockAdjustRequest } from './types';
import { USAGE } from './useUsage';

/* Writes of ingredients, for `useWrite`. `writeKinds.ts` tells where they show. */

/** Resolves with the new ingredient; null when the server didn't tell it. */
export async function createMaterial(body: NewRawMaterial, key?: string): Promise<RawMaterial | null> {
  const record = unwrapOne((await rawMaterialAPI.createRawMaterial(body, key)).data);
  if (!entityId(record)) {
    refetchLists('raw-materials');
    return null;
  }
  const material = readMaterial(record);
  showNewMaterial(material);
  return material;
}

/** `body` has only the changed members: a colleague may have set the others. `seen`: the ingredient as the form began. */
export const updateMaterial = (id: string, body: Partial<RawMaterial>, key: string, seen: RawMaterial) =>
  rawMaterialAPI.updateRawMaterial(id, body, key, seen);

/** For waste too: the server knows it by its reason (`screens/procurement/wastage/reasons.ts`). */
export async function adjustStock(id: string, body: StockAdjustRequest, key?: string): Promise<void> {
  const { data } = await rawMaterialAPI.adjustStock(id, body, key);
  showStock(readMaterial(unwrapOne(data)));
  readMovementsFromTheTop();
  refreshMenuLater();
  refetchLists(USAGE);
}

export const deleteMaterial = (id: string, key?: string): Promise<void> =>
  goneIsDone(rawMaterialAPI.deleteRawMaterial(id, key));
