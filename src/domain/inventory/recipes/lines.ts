import { readQuantity } from '../quantities';
import type { RawMaterial } from '../types';
import type { IngredientMapping } from './api';

/** An ingredient in the form. */
export interface RecipeLine {
  rawMaterial: RawMaterial;
  /** As typed. */
  quantity: string;
}

/** Without its id an ingredient can't be saved again; it stays in the recipe as it is. */
export const buildInitialRecipeLines = (mappings: readonly IngredientMapping[]): RecipeLine[] =>
  mappings
    .filter(({ rawMaterial }) => rawMaterial._id)
    .map(({ rawMaterial, quantity }) => ({ rawMaterial, quantity: String(quantity) }));

/** An empty field is 0: the ingredient goes out of the recipe. Null where nobody can tell what is meant. */
export function lineQuantity({ quantity, rawMaterial }: RecipeLine): number | null {
  const typed = quantity.trim() ? readQuantity(quantity, rawMaterial.unit) : 0;
  return typed !== null && typed >= 0 ? typed : null;
}
