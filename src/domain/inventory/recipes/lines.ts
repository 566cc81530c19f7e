import { readQuantity } from '../quantities';
import type { RawMaterial } from '../types';
import type { IngredientMapping } from './api';

/** An ingredient in the form. */
export interface RecipeLine {
  rawMaterial: RawMaterial;
  /** As typed. */
  quantity: string;
}

/** Leaves out ingredients without an id, which can't be saved: they stay in the recipe as they are. */
export const buildInitialRecipeLines = (mappings: readonly IngredientMapping[]): RecipeLine[] =>
  mappings
    .filter(({ rawMaterial }) => rawMaterial._id)
    .map(({ rawMaterial, quantity }) => ({ rawMaterial, quantity: String(quantity) }));

/** 0 for an empty field: then the ingredient is removed from the recipe. Null for text that is no quantity. */
export function lineQuantity({ quantity, rawMaterial }: RecipeLine): number | null {
  const typed = quantity.trim() ? readQuantity(quantity, rawMaterial.unit) : 0;
  return typed !== null && typed >= 0 ? typed : null;
}
