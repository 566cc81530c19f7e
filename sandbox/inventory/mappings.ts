/*
 * Links dishes to the raw materials they take, and serves these links to holders of the inventory
 * right. Reads and writes alike answer through mappingViews, which joins each stored link with its
 * dish and material. Saving is keyed by the pair of dish and material, so a client may send the
 * same link again without creating a second one.
 */
import { Type } from '@sinclair/typebox';
import { asDecimals } from '../core/decimals';
import { invalid } from '../core/errors';
import { type RouteDefinition, route } from '../core/route';
import { FilledText } from '../core/schemas';
import type { World } from '../core/world';
import type { Mapping } from '../stock/types';

/** Leaves out mappings whose dish or material was deleted. */
const mappingViews = (world: World, restaurantId: string, mappings: Mapping[]) =>
  mappings.flatMap(({ _id, menuItemId, rawMaterialId, quantity }) => {
    const dish = world.dishes.find(restaurantId, menuItemId);
    const material = world.materials.find(restaurantId, rawMaterialId);
    // An empty array makes flatMap skip the link, so a dangling id shortens the list instead of
    // failing the whole answer.
    if (!dish || !material) return [];
    const { name, name_en, unit, currentStock, costPerUnit, lastPurchasePrice } = material;
    const rawMaterial = {
      ...{ _id: material._id, name, name_en, unit, currentStock },
      ...asDecimals(world, { costPerUnit, lastPurchasePrice }),
    };
    return [{ _id, menuItem: { _id: dish._id, name: dish.name }, rawMaterial, quantity }];
  });

/** Which materials a dish takes. */
export const mappingsRoutes: RouteDefinition[] = [
  route({
    method: 'GET',
    path: '/ingredient-mappings',
    right: 'inventory',
    handle: ({ world, restaurant }) =>
      mappingViews(world, restaurant._id, world.mappings.all(restaurant._id)),
  }),
  route({
    method: 'GET',
    path: '/ingredient-mappings/menu-item/:id',
    right: 'inventory',
    handle({ world, restaurant, params }) {
      // The lookup comes first so that an unknown dish, or one of another restaurant, ends in an
      // error and not in an empty recipe.
      const { _id } = world.dishes.get(restaurant._id, params.id);
      const recipe = world.mappings.all(restaurant._id).filter(({ menuItemId }) => menuItemId === _id);
      return mappingViews(world, restaurant._id, recipe);
    },
  }),
  route({
    method: 'POST',
    path: '/ingredient-mappings',
    right: 'inventory',
    body: Type.Object({
      menuItemId: FilledText,
      rawMaterialId: FilledText,
      quantity: Type.Number({ exclusiveMinimum: 0, maximum: 1e6 }),
    }),
    handle({ world, restaurant, body }) {
      const { menuItemId, rawMaterialId, quantity } = body;
      const dish = world.dishes.find(restaurant._id, menuItemId);
      const material = world.materials.find(restaurant._id, rawMaterialId);
      // With both ids unknown the message names the dish, as that is tested first.
      if (!dish || !material) {
        throw invalid(`This ${dish ? 'raw material' : 'dish'} is not known.`);
      }
      const known = world.mappings
        .all(restaurant._id)
        .find((one) => one.menuItemId === menuItemId && one.rawMaterialId === rawMaterialId);
      // A pair that is linked already gets the new quantity in place of the old one: 2 and then 3
      // gives 3, not 5.
      const mapping = known
        ? world.mappings.patch(known, { quantity })
        : world.mappings.insert({ restaurantId: restaurant._id, menuItemId, rawMaterialId, quantity });
      // The view can't be empty here, since dish and material were both found above.
      return mappingViews(world, restaurant._id, [mapping])[0];
    },
  }),
  route({
    method: 'DELETE',
    path: '/ingredient-mappings/:id',
    right: 'inventory',
    handle({ world, restaurant, params }) {
      // No error if it is gone: clients repeat the steps of a save whose reply was lost.
      const mapping = world.mappings.find(restaurant._id, params.id);
      if (mapping) world.mappings.remove(mapping);
    },
  }),
];
