/*
 * Lets a restaurant browse the shared ingredient library and take items over as raw materials of
 * its own. A material is tied to its item by `libraryKey`: `addMaterials` creates materials that
 * carry the key, and `applyItem` puts it on existing ones. Installing does both for a kind of
 * business and remembers the choice in `libraryPreset`. Requests look up what they name before
 * they write, so an unknown name changes nothing. Routes that can touch many materials at once ask
 * for the right `owner`, the others for `inventory`.
 */
import { Type } from '@sinclair/typebox';
import { invalid } from '../core/errors';
import { type Call, RawReply, type RouteDefinition, route } from '../core/route';
import { FilledText } from '../core/schemas';
import type { World } from '../core/world';
import type { Material } from '../stock/types';
import { allHsnCodes, libraryItems } from './catalogue';
import { addDefaultMasters } from './defaultMasters';
import { bestMatch, isKept, reorderLevelIn, units } from './matching';
import { insertMaterial } from './newMaterial';
import type { LibraryItem } from './types';

/** Kinds of business, with the categories that they don't need. */
const presets: { key: string; label: string; without: string[] }[] = [
  { key: 'restaurant', label: 'Restaurant', without: [] },
  { key: 'cafe', label: 'Café', without: ['MEAT', 'OIL'] },
  { key: 'sweet_shop', label: 'Sweet shop', without: ['MEAT', 'VEG', 'BEV'] },
  { key: 'cloud_kitchen', label: 'Cloud kitchen', without: ['BEV'] },
];

/**
 * A missing kind of business is refused like an unknown one, so the routes may leave it optional.
 * For "cafe" the 40 items shrink to 34, without four of MEAT and two of OIL.
 */
function itemsFor(world: World, businessType: string | undefined): LibraryItem[] {
  const preset = presets.find(({ key }) => key === businessType);
  if (!preset) throw invalid('Please choose a type of business.');
  return libraryItems(world).filter(({ categoryCode }) => !preset.without.includes(categoryCode));
}

const countCategories = (items: LibraryItem[]) => new Set(items.map((item) => item.categoryCode)).size;

/**
 * Takes the store's own fields out, so that clients get just the library's data.
 */
function itemView({ _id, restaurantId, createdAt, updatedAt, ...item }: LibraryItem) {
  return item;
}

/** The app groups the library's categories in the same way. */
function kindOf(categoryCode: string): Material['category'] {
  // Packaging is sold as it is. Spices, grains and oils count as groceries, and the rest, such as
  // VEG or DAIRY, as kitchen goods.
  if (categoryCode === 'PKG') return 'READY_TO_SELL';
  return ['SPP', 'GRN', 'OIL'].includes(categoryCode) ? 'GROCERY' : 'KITCHEN';
}

/** Adds the items that the restaurant doesn't keep yet, without any stock, and tells how many they were. */
function addMaterials(world: World, restaurantId: string, items: LibraryItem[]): number {
  // Worked out before the first insert, so an item listed twice would be created twice. Callers
  // have to pass each item once.
  const missing = items.filter((item) => !isKept(world.materials.all(restaurantId), item));
  for (const { name, libraryKey, categoryCode, unitCode, gstPct, hsnCode, reorderLevel } of missing) {
    insertMaterial(world, {
      restaurantId,
      name,
      unit: units[unitCode].unit,
      category: kindOf(categoryCode),
      ingredientType: unitCode === 'PCS' ? 'countable' : 'measured',
      minThreshold: reorderLevel,
      libraryKey,
      gstPct,
      hsnCode,
    });
  }
  // Counts new materials only, so repeating the same call gives 0.
  return missing.length;
}

/** Copies taxes and codes. The material keeps its name, unit and stock. */
function applyItem(world: World, material: Material, item: LibraryItem): void {
  const { libraryKey, gstPct, hsnCode } = item;
  // A threshold the restaurant has set stays. 0 counts as not set and takes the library's level,
  // converted to the material's unit: 10 kg of paneer become 10,000 for a material kept in grams.
  // Where the units don't convert, it stays 0.
  const minThreshold = material.minThreshold || reorderLevelIn(material.unit, item);
  world.materials.patch(material, { libraryKey, gstPct, hsnCode, minThreshold });
}

/**
 * Searches this restaurant's materials only, so the id of another restaurant's material is refused
 * as unknown.
 */
function materialNamed({ world, restaurant }: Pick<Call, 'world' | 'restaurant'>, id: string): Material {
  const material = world.materials.find(restaurant._id, id);
  if (!material) throw invalid('This raw material is not known.');
  return material;
}

/**
 * Gives one item per key, in the order of the keys and with repeats. One unknown key rejects the
 * whole list.
 */
function itemsNamed(world: World, libraryKeys: string[]): LibraryItem[] {
  const items = libraryItems(world);
  return libraryKeys.map((libraryKey) => {
    const item = items.find((one) => one.libraryKey === libraryKey);
    if (!item) throw invalid('This is not in the library.');
    return item;
  });
}

const Ids = Type.Array(FilledText, { minItems: 1, maxItems: 2000 });

/** A catalogue of everyday ingredients, from which restaurants take over what they need. */
export const libraryRoutes: RouteDefinition[] = [
  route({
    method: 'GET',
    path: '/inventory-masters/hsn-codes',
    right: 'inventory',
    query: Type.Object({ q: Type.Optional(Type.String()) }),
    handle({ world, query }) {
      const text = (query.q ?? '').trim().toLowerCase();
      // The search covers code and name but not the description: "070" finds Tomatoes and Onions.
      // An empty text is part of every other, so without `q` all codes are returned.
      return allHsnCodes(world)
        .filter(({ hsnCode, name }) => `${hsnCode} ${name}`.toLowerCase().includes(text))
        .map(({ _id, hsnCode, name, gstPercent, description }) => {
          return { _id, hsnCode, name, gstPercent, description };
        });
    },
  }),
  route({
    method: 'GET',
    path: '/inventory-masters/library/status',
    right: 'inventory',
    handle({ world, restaurant }) {
      const items = libraryItems(world);
      // The two can differ: materials get a library key by import or apply as well, while
      // `installed` tells only whether a kind of business was chosen.
      return {
        installed: restaurant.libraryPreset !== undefined,
        libraryIngredientCount: world.materials.all(restaurant._id).filter((one) => one.libraryKey).length,
        globalStats: { ingredientCount: items.length, categoryCount: countCategories(items) },
      };
    },
  }),
  route({
    method: 'GET',
    path: '/inventory-masters/library/presets',
    right: 'inventory',
    handle: ({ world }) =>
      presets.map(({ key, label }) => ({ key, label, ingredientCount: itemsFor(world, key).length })),
  }),
  route({
    method: 'GET',
    path: '/inventory-masters/library/preview',
    right: 'inventory',
    query: Type.Object({ businessType: Type.Optional(Type.String()) }),
    handle: ({ world, query }) => ({ categoryCount: countCategories(itemsFor(world, query.businessType)) }),
  }),
  route({
    method: 'GET',
    path: '/inventory-masters/library/search',
    right: 'inventory',
    query: Type.Object({
      q: Type.Optional(Type.String()),
      limit: Type.Optional(Type.Integer({ minimum: 1 })),
    }),
    handle({ world, restaurant, query }) {
      const { q = '', limit = 20 } = query;
      // Without `q` every item matches, and the limit alone shortens the list.
      const found = libraryItems(world)
        .filter(({ name }) => name.toLowerCase().includes(q.trim().toLowerCase()))
        .slice(0, limit);
      const materials = world.materials.all(restaurant._id);
      // `installed` refers to the items found, after the limit, and not to everything the
      // restaurant keeps.
      return {
        installed: found.filter((item) => isKept(materials, item)).map(({ libraryKey }) => ({ libraryKey })),
        library: found.map(itemView),
      };
    },
  }),
  route({
    method: 'GET',
    path: '/inventory-masters/library/suggest',
    right: 'inventory',
    query: Type.Object({ name: Type.Optional(Type.String()) }),
    handle({ world, query }) {
      const item = bestMatch(libraryItems(world), query.name ?? '');
      // A bare null: inside the usual envelope clients would take it for a record.
      return item ? itemView(item) : new RawReply('null', { 'Content-Type': 'application/json' });
    },
  }),
  route({
    method: 'GET',
    path: '/inventory-masters/library/unlinked',
    right: 'inventory',
    query: Type.Object({ limit: Type.Optional(Type.Integer({ minimum: 1 })) }),
    handle({ world, restaurant, query }) {
      const library = libraryItems(world);
      // Matches all unlinked materials before the limit is applied, because `total` and
      // `withMatch` count them all and only `items` is cut.
      const items = world.materials
        .all(restaurant._id)
        .filter(({ libraryKey }) => !libraryKey)
        .map(({ _id, name, unit }) => {
          const match = bestMatch(library, name);
          const suggestion = match ? itemView(match) : null;
          return { id: _id, name, unit, hasLibraryMatch: suggestion !== null, suggestion };
        });
      return {
        items: items.slice(0, query.limit ?? 200),
        total: items.length,
        withMatch: items.filter(({ hasLibraryMatch }) => hasLibraryMatch).length,
      };
    },
  }),

  route({
    method: 'POST',
    path: '/inventory-masters/library/install',
    right: 'owner',
    body: Type.Object({
      businessType: FilledText,
      force: Type.Optional(Type.Boolean()),
      skipIngredients: Type.Optional(Type.Boolean()),
    }),
    handle({ world, restaurant, body }) {
      const { businessType, force, skipIngredients } = body;
      // Comes first, so an unknown kind of business is refused before anything is written, even if
      // the library is installed already.
      const items = itemsFor(world, businessType);
      if (restaurant.libraryPreset !== undefined && !force) return { alreadyInstalled: true };
      // Set even when the ingredients are skipped. To get them later, the caller has to send
      // `force`.
      world.restaurants.patch(restaurant, { libraryPreset: businessType });
      addDefaultMasters(world, restaurant._id);
      // Refreshes materials that are linked already. It runs before new ones are added, as those
      // get the same data on creation. Materials linked to a category that this kind of business
      // leaves out stay as they are.
      for (const material of world.materials.all(restaurant._id)) {
        const item = items.find(({ libraryKey }) => libraryKey === material.libraryKey);
        if (item) applyItem(world, material, item);
      }
      if (skipIngredients) return { alreadyInstalled: false, mastersOnly: true };
      const ingredientsCreated = addMaterials(world, restaurant._id, items);
      return { alreadyInstalled: false, mastersOnly: false, ingredientsCreated };
    },
  }),
  route({
    method: 'POST',
    path: '/inventory-masters/library/import-selected',
    right: 'owner',
    body: Type.Object({ libraryKeys: Ids }),
    handle({ world, restaurant, body }) {
      const items = itemsNamed(world, body.libraryKeys);
      // Repeated keys give the same object, as `itemsNamed` searches one list, so the set drops
      // them. Otherwise `addMaterials` would create the material twice.
      return { createdIngredients: addMaterials(world, restaurant._id, [...new Set(items)]) };
    },
  }),
  route({
    method: 'POST',
    path: '/inventory-masters/library/apply',
    right: 'inventory',
    body: Type.Object({ rawMaterialId: FilledText, libraryKey: FilledText }),
    handle(call) {
      const { world, body } = call;
      const material = materialNamed(call, body.rawMaterialId);
      const [item] = itemsNamed(world, [body.libraryKey]);
      // One key gives exactly one item or an error, so the item is there.
      applyItem(world, material, item!);
    },
  }),
  route({
    method: 'POST',
    path: '/inventory-masters/library/apply-batch',
    right: 'owner',
    body: Type.Object({ rawMaterialIds: Ids }),
    handle(call) {
      const { world, body } = call;
      const library = libraryItems(world);
      // Repeated ids count once, so `applied` and `skipped` add up to the number of different
      // materials. All are looked up before the first change: one unknown id stops the batch with
      // nothing applied.
      const materials = [...new Set(body.rawMaterialIds)].map((id) => materialNamed(call, id));
      // A material that resembles no item drops out here and is counted as skipped, not as an
      // error.
      const matched = materials.flatMap((material) => {
        const item = bestMatch(library, material.name);
        return item ? [{ material, item }] : [];
      });
      for (const { material, item } of matched) applyItem(world, material, item);
      return { applied: matched.length, skipped: materials.length - matched.length };
    },
  }),
];
