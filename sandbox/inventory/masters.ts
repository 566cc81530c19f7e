/*
 * Builds the same five routes for each type of master record from one table of fields, and adds a
 * dashboard and a route that puts in the defaults. A request body is checked against the schema
 * made for its type, then goes through read, which normalises it and refuses duplicate names
 * before anything is stored. Records of all types share one collection, so each route has to
 * compare the type itself. Deleting only marks a record as inactive.
 */
import { OptionalKind, type TSchema, Type } from '@sinclair/typebox';
import { round2 } from '@/utils/money';
import { ApiError, notFound } from '../core/errors';
import { type Call, type RouteDefinition, route } from '../core/route';
import { OneOf } from '../core/schemas';
import type { World } from '../core/world';
import { stockValue } from '../stock/prices';
import { addDefaultMasters, findActiveMaster, masterTypes } from './defaultMasters';
import { isLow } from './materialView';
import type { Master, MasterType } from './types';

/**
 * At least one character must not be a space, so "  " is refused; spaces around a name pass here
 * and are trimmed in read.
 */
const Name = Type.String({ pattern: '\\S', maxLength: 200 });
const Text = Type.Optional(Type.String({ maxLength: 500 }));
/**
 * Not optional by itself, unlike Text and Amount, because a tax group must have its taxPercent.
 */
const Percent = Type.Number({ minimum: 0, maximum: 100 });
const Amount = Type.Optional(Type.Number({ minimum: 0, maximum: 1e9 }));

/** What a record of each type holds beside its name. */
const members: Record<MasterType, Record<string, TSchema>> = {
  categories: {
    code: Text,
    defaultGstPct: Type.Optional(Percent),
    defaultReorderLevel: Amount,
    description: Text,
  },
  units: {
    code: Name,
    unitType: Type.Optional(OneOf('weight', 'volume', 'count')),
    conversionRatio: Amount,
    allowDecimals: Type.Optional(Type.Boolean()),
  },
  'tax-groups': {
    taxPercent: Percent,
    cgstPercent: Type.Optional(Percent),
    sgstPercent: Type.Optional(Percent),
    igstPercent: Type.Optional(Percent),
  },
  'storage-locations': {
    code: Text,
    locationType: Type.Optional(OneOf('kitchen', 'cold_storage', 'freezer', 'dry_storage', 'bar', 'other')),
    description: Text,
  },
  brands: { code: Text, description: Text },
  'waste-reasons': { code: Text, description: Text },
  'purchase-terms': { days: Type.Integer({ minimum: 0, maximum: 3650 }), description: Text },
};

/** What isn't required can be cleared with an empty text or null. */
const clearable = (schema: TSchema): TSchema =>
  schema[OptionalKind] ? Type.Optional(Type.Union([schema, Type.Literal(''), Type.Null()])) : schema;

/**
 * The type is left out since the path of the request names it already. The members here are the
 * rest of the record, not the table above.
 */
const view = ({ restaurantId, createdAt, updatedAt, type, ...members }: Master) => members;

function masterRoutes(type: MasterType): RouteDefinition[] {
  const path = `/inventory-masters/${type}`;
  // Only optional fields take an empty text or null: a brand's code may be cleared, but the days
  // of a purchase term stay a number, even in an update.
  const fields = Object.entries(members[type]).map(([name, schema]) => [name, clearable(schema)]);
  const Fresh = Type.Object({ name: Name, ...Object.fromEntries(fields) });

  const masterOf = ({ world, restaurant, params }: Call): Master => {
    const master = world.masters.get(restaurant._id, params.id);
    // An id of another type counts as unknown, so a unit's id under the path for brands gives the
    // same kind of error as a missing record.
    if (master.type !== type) throw notFound('Record not found.');
    return master;
  };
  /** Refuses a name that another active record has. */
  const read = ({ world, restaurant, body }: Call, own?: Master): Partial<Master> => {
    // Both ways of clearing become undefined, while 0 and false are kept: { code: '', days: 0 }
    // turns into { code: undefined, days: 0 }.
    const sent: Partial<Master> = Object.fromEntries(
      Object.entries(body as object).map(([key, value]) => [
        key,
        value === '' ? undefined : (value ?? undefined),
      ]),
    );
    // Happens only in an update that leaves the name alone; there is nothing to compare then.
    if (sent.name === undefined) return sent;
    const name = sent.name.trim();
    const known = findActiveMaster(world, restaurant._id, type, name);
    // An update passes its own record, so that saving it under an unchanged name is no conflict.
    if (known && known !== own) throw new ApiError(409, 'DUPLICATE', `"${known.name}" exists already.`);
    return { ...sent, name };
  };

  return [
    route({
      method: 'GET',
      path,
      right: 'inventory',
      query: Type.Object({ activeOnly: Type.Optional(Type.Boolean()) }),
      // Sorting works on the array that filter made, so the store's order is untouched. Numbers in
      // names compare by value: "Rack 2" comes before "Rack 10".
      handle: ({ world, restaurant, query }) =>
        world.masters
          .all(restaurant._id)
          .filter((master) => master.type === type && (master.isActive || !query.activeOnly))
          .sort((a, b) => a.name.localeCompare(b.name, 'en', { numeric: true }))
          .map(view),
    }),
    route({ method: 'GET', path: `${path}/:id`, right: 'inventory', handle: (call) => view(masterOf(call)) }),
    route({
      method: 'POST',
      path,
      right: 'inventory',
      body: Fresh,
      handle(call) {
        // The empty name only satisfies the type, as the schema requires a name and read returns
        // it. Type and isActive follow the spread so that a body can't set them.
        const fresh = { name: '', ...read(call), type, isActive: true };
        return view(call.world.masters.insert({ ...fresh, restaurantId: call.restaurant._id }));
      },
    }),
    route({
      method: 'PUT',
      path: `${path}/:id`,
      right: 'inventory',
      body: Type.Partial(Fresh),
      handle(call) {
        const master = masterOf(call);
        return view(call.world.masters.patch(master, read(call, master)));
      },
    }),
    route({
      method: 'DELETE',
      path: `${path}/:id`,
      right: 'inventory',
      // The record stays readable by its id and in lists without activeOnly.
      handle: (call) => view(call.world.masters.patch(masterOf(call), { isActive: false })),
    }),
  ];
}

function inventorySummary(world: World, restaurantId: string) {
  const masters = world.masters.all(restaurantId).filter(({ isActive }) => isActive);
  const materials = world.materials.all(restaurantId);
  // Summed unrounded and rounded once at the end, so that the rounding errors of many materials
  // don't add up.
  const value = materials.reduce((sum, material) => sum + stockValue(material), 0);
  // Low and out of stock don't overlap: with a minimum of 5, a stock of 3 counts as low and a
  // stock of 0 only as out.
  return {
    masterCounts: Object.fromEntries(
      masterTypes.map((type) => [type, masters.filter((master) => master.type === type).length]),
    ),
    ingredientCount: materials.length,
    supplierCount: world.vendors.all(restaurantId).filter(({ isHidden }) => !isHidden).length,
    inventoryValue: round2(value),
    lowStockCount: materials.filter((material) => material.currentStock > 0 && isLow(material)).length,
    outOfStockCount: materials.filter(({ currentStock }) => currentStock === 0).length,
  };
}

/** The lists of choices behind the raw materials: categories, units, taxes … */
export const mastersRoutes: RouteDefinition[] = [
  route({
    method: 'GET',
    path: '/inventory-masters/dashboard',
    right: 'inventory',
    handle: ({ world, restaurant }) => inventorySummary(world, restaurant._id),
  }),
  route({
    method: 'POST',
    path: '/inventory-masters/seed',
    right: 'inventory',
    handle: ({ world, restaurant }) => addDefaultMasters(world, restaurant._id),
  }),
  ...masterTypes.flatMap(masterRoutes),
];
