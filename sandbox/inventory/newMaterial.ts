/*
 * Finds materials by name and creates them from a blank one.
 */
import { isSameText } from '../core/texts';
import type { World } from '../core/world';
import { blankMaterial } from '../stock/blankMaterial';
import type { Material } from '../stock/types';

export const findMaterialNamed = (world: World, restaurantId: string, name: string): Material | undefined =>
  world.materials.all(restaurantId).find((material) => isSameText(material.name, name));

/**
 * Has no currentStock, so callers book the opening stock separately.
 */
type Fresh = Pick<Material, 'restaurantId' | 'name' | 'unit'> & Partial<Omit<Material, 'currentStock'>>;

/**
 * Later spreads win: name_en falls back to the name unless given.
 */
export const insertMaterial = (world: World, fresh: Fresh): Material =>
  world.materials.insert({
    ...blankMaterial,
    name_en: fresh.name,
    ...fresh,
  });
