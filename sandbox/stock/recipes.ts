import type { RestaurantSettings } from '../restaurant/types';
import type { Mapping, Material } from './types';

/** So many portions of a dish. */
export interface Portions {
  menuItemId: string;
  quantity: number;
}

/** Sums of decimals leave traces such as 3.0000000000000004. */
export const tidy = (quantity: number): number => Number(quantity.toFixed(6));

/** What the portions take of each material, by its id. */
export function materialNeeds(portions: Portions[], mappings: Mapping[]): Map<string, number> {
  const needs = new Map<string, number>();
  for (const { menuItemId, quantity } of portions) {
    for (const mapping of mappings) {
      if (mapping.menuItemId !== menuItemId) continue;
      const { rawMaterialId } = mapping;
      needs.set(rawMaterialId, tidy((needs.get(rawMaterialId) ?? 0) + mapping.quantity * quantity));
    }
  }
  return needs;
}

/** Only a material whose stock is counted exactly can keep a dish from being sold. */
const canBlock = (material: Material) => material.accuracyType === 'strict' && material.allowAutoBlock;

/** Whether missing ingredients keep this restaurant from selling a dish. */
export const blocksForStock = ({ rawMaterialManagement, dhabaMode }: RestaurantSettings): boolean =>
  rawMaterialManagement.enabled && rawMaterialManagement.autoBlockItems !== false && dhabaMode !== true;

/** One text for each material that isn't there in the quantity needed. Clients read the quantities out of it. */
export function stockShortages(needs: Map<string, number>, materials: Material[]): string[] {
  return materials
    .filter((material) => canBlock(material) && (needs.get(material._id) ?? 0) > material.currentStock)
    .map(({ _id, name, unit, currentStock }) => {
      return `Insufficient ${name} (need ${needs.get(_id)} ${unit}, have ${tidy(currentStock)} ${unit})`;
    });
}

export interface IngredientState {
  ingredientBlocked: boolean;
  blockedReason: string | null;
}

/** Tells of each dish whether its ingredients are there for one more portion. */
export function ingredientCheck(
  materials: Material[],
  mappings: Mapping[],
): (menuItemId: string) => IngredientState {
  const materialById = new Map(materials.filter(canBlock).map((material) => [material._id, material]));
  const recipes = new Map<string, Mapping[]>();
  for (const mapping of mappings) {
    recipes.set(mapping.menuItemId, [...(recipes.get(mapping.menuItemId) ?? []), mapping]);
  }
  return (menuItemId) => {
    const ingredients = (recipes.get(menuItemId) ?? []).flatMap(({ rawMaterialId, quantity }) => {
      const material = materialById.get(rawMaterialId);
      return material ? [{ material, quantity }] : [];
    });
    const missing = ingredients.find(({ material, quantity }) => quantity > material.currentStock);
    if (missing) return { ingredientBlocked: true, blockedReason: `Insufficient ${missing.material.name}` };
    const low = ingredients.find(({ material }) => material.currentStock < material.minThreshold);
    return { ingredientBlocked: false, blockedReason: low ? `Low ${low.material.name}` : null };
  };
}
