import { type IngredientMapping, ingredientMappingAPI } from './api';

/** An ingredient as the recipe shall have it; with a quantity of 0 it goes out. */
export interface RecipeAmount {
  rawMaterialId: string;
  quantity: number;
}

/**
 * Saves a dish's recipe, again and again if need be, against what was read of it when the form began: what others have
 * changed since stays. The old ingredients go last, and only when the server has all new ones, so the dish is never
 * without both.
 */
export function recipeSaver(menuItemId: string, read: readonly IngredientMapping[]) {
  const before = new Map(read.map(({ rawMaterial, quantity }) => [rawMaterial._id, quantity]));
  /** What earlier tries have sent: how far they came, only the server knows. */
  const unsure = new Set<string>();

  return async (amounts: readonly RecipeAmount[], key: string): Promise<void> => {
    const wanted = amounts.filter(({ quantity }) => quantity > 0);
    const wantedIds = new Set(wanted.map(({ rawMaterialId }) => rawMaterialId));
    const changed = wanted.filter(
      ({ rawMaterialId: id, quantity }) => unsure.has(id) || before.get(id) !== quantity,
    );
    const given = new Set([...before.keys(), ...unsure].filter((id) => id && !wantedIds.has(id)));
    const isRepeated = unsure.size > 0;
    for (const id of [...changed.map(({ rawMaterialId }) => rawMaterialId), ...given]) unsure.add(id);

    const keyFor = (rawMaterialId: string) => `${key}-${rawMaterialId}`;
    await allOf(
      changed.map((amount) =>
        ingredientMappingAPI.createOrUpdateMapping({ menuItemId, ...amount }, keyFor(amount.rawMaterialId)),
      ),
    );
    if (given.size === 0) return;
    const present = isRepeated ? await ingredientMappingAPI.getMappingsByMenuItem(menuItemId) : read;
    await allOf(
      present
        .filter(({ rawMaterial }) => given.has(rawMaterial._id))
        .map(({ _id, rawMaterial }) => ingredientMappingAPI.deleteMapping(_id, keyFor(rawMaterial._id))),
    );
  };
}

/** Waits for the last one too; rejects with the first that failed. */
async function allOf(requests: Promise<unknown>[]): Promise<void> {
  const failed = (await Promise.allSettled(requests)).find(({ status }) => status === 'rejected');
  if (failed) throw (failed as PromiseRejectedResult).reason;
}
