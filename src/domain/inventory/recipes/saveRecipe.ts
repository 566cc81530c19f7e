import { type IngredientMapping, ingredientMappingAPI } from './api';

/** How much of an ingredient the recipe shall have; with 0 it is removed. */
export interface RecipeAmount {
  rawMaterialId: string;
  quantity: number;
}

/**
 * Returns a function that saves the recipe and can be called again after a failure. It sends only what differs from `read`,
 * the recipe as the form began: what others have changed since stays. Ingredients are removed last, after the server has all
 * new ones: a save that fails half-way never leaves the dish without a recipe.
 */
export function recipeSaver(menuItemId: string, read: readonly IngredientMapping[]) {
  const before = new Map(read.map(({ rawMaterial, quantity }) => [rawMaterial._id, quantity]));
  /** Ingredients that an earlier try has sent. The server may have them or not, so they are sent again. */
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

/** Unlike `Promise.all`, it waits for all requests also when one has failed. */
async function allOf(requests: Promise<unknown>[]): Promise<void> {
  const failed = (await Promise.allSettled(requests)).find(({ status }) => status === 'rejected');
  if (failed) throw (failed as PromiseRejectedResult).reason;
}
