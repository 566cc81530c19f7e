import type { World } from '../core/world';
import { isSameName } from '../menu/names';
import type { Material } from '../stock/types';

export const findMaterialNamed = (world: World, restaurantId: string, name: string): Material | undefined =>
  world.materials.all(restaurantId).find((material) => isSameName(material.name, name));

type Fresh = Pick<Material, 'restaurantId' | 'name' | 'unit'> & Partial<Material>;

/** Nothing of it is in stock yet. */
export const insertMaterial = (world: World, fresh: Fresh): Material =>
  world.materials.insert({
    name_en: fresh.name,
    name_hi: '',
    category: 'KITCHEN',
    ingredientType: 'measured',
    accuracyType: 'strict',
    allowAutoBlock: true,
    minThreshold: 0,
    dailyUsage: null,
    averagePurchasePrice: 0,
    lastPurchasePrice: 0,
    costPerUnit: 0,
    libraryKey: null,
    gstPct: null,
    hsnCode: null,
    ...fresh,
    currentStock: 0,
  });
