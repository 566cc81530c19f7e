/*
 * Serves the raw materials: lists, reports, the history of movements, and every change to a
 * material. Stock is never written directly here: creating, editing and adjusting all work out a
 * signed difference and hand it to changeStock together with a type, a reason and the person. The
 * movements are also what the usage report is computed from. Names are unique within a restaurant,
 * which is checked before a record is inserted or patched.
 */
import { Type } from '@sinclair/typebox';
import { personRef } from '../accounts/people';
import { ApiError, conflict } from '../core/errors';
import { type Call, type RouteDefinition, route } from '../core/route';
import { FilledText, OneOf, Paging, pageReply } from '../core/schemas';
import { newestFirst } from '../core/store';
import { dayMs } from '../core/time';
import { changeStock, refuseOtherUnit } from '../stock/movements';
import { tidy } from '../stock/recipes';
import type { Material, Movement } from '../stock/types';
import { isLow, materialView, materialViews, usageSince } from './materialView';
import { findMaterialNamed, insertMaterial } from './newMaterial';

const Text = Type.String({ maxLength: 200 });
const Amount = Type.Number({ minimum: 0, maximum: 1e9 });

/**
 * All of these are optional, in a new material as well as in a change; only name and unit are
 * required, and only for a new one.
 */
const members = {
  name_en: Text,
  name_hi: Text,
  category: OneOf('KITCHEN', 'GROCERY', 'READY_TO_SELL'),
  ingredientType: OneOf('measured', 'countable'),
  accuracyType: OneOf('ignore', 'approximate', 'strict'),
  allowAutoBlock: Type.Boolean(),
  currentStock: Amount,
  minThreshold: Amount,
  dailyUsage: Amount,
  averagePurchasePrice: Amount,
  lastPurchasePrice: Amount,
  costPerUnit: Amount,
  gstPct: Amount,
  hsnCode: Text,
};
const Name = Type.String({ pattern: '\\S', maxLength: 200 });
const NewMaterial = Type.Composite([
  Type.Object({ name: Name, unit: FilledText }),
  Type.Partial(Type.Object(members)),
]);
const MaterialChange = Type.Partial(Type.Object({ name: Name, unit: FilledText, ...members }));

/**
 * Sorts a copy, so the array passed in keeps its order.
 */
const byName = (materials: Material[]) => materials.toSorted((a, b) => a.name.localeCompare(b.name));

/**
 * Leaves out body and query, whose types differ by route, so that every handler can pass its call
 * to the helpers.
 */
type Caller = Pick<Call, 'world' | 'restaurant' | 'params' | 'user'>;

const materialOf = ({ world, restaurant, params }: Caller): Material =>
  world.materials.get(restaurant._id, params.id);

/**
 * An edit passes its own material, which may keep its name or change only what the comparison
 * ignores.
 */
function refuseKnown({ world, restaurant }: Caller, name: string, own?: Material): void {
  const known = findMaterialNamed(world, restaurant._id, name);
  if (known && known !== own) throw new ApiError(409, 'DUPLICATE', 'Already exists.');
}

/**
 * The reason has to start with one of these words, followed by a colon or nothing: "Expired: milk"
 * and "damaged" fit, "Expired milk" doesn't.
 */
const wasteReason = /^(expired|damaged|kitchen waste|spoilage)\s*(:|$)/i;

/** What a correction by hand counts as. */
function adjustment(type: 'add' | 'reduce', reason: string): Pick<Movement, 'type' | 'reason'> {
  // The type decides whether usageSince counts the movement as wastage. Added stock never is, even
  // with the reason "Expired".
  const isWaste = type === 'reduce' && wasteReason.test(reason);
  const usual = type === 'add' ? 'Stock added manually' : 'Stock reduced manually';
  return { type: isWaste ? 'WASTAGE' : 'ADJUSTMENT', reason: reason || usual };
}

const MovementPage = Type.Composite([
  Paging,
  Type.Object({ type: Type.Optional(OneOf('DEDUCTION', 'PURCHASE', 'WASTAGE', 'ADJUSTMENT')) }),
]);

function movementView({ restaurantId, updatedAt, ...movement }: Movement) {
  return movement;
}

export const materialsRoutes: RouteDefinition[] = [
  route({
    method: 'GET',
    path: '/raw-materials',
    right: 'inventory',
    query: Type.Object({
      limit: Type.Optional(Type.Integer({ minimum: 1 })),
      category: Type.Optional(members.category),
      search: Type.Optional(Type.String()),
    }),
    handle({ world, restaurant, query }) {
      const { limit = 200, category, search = '' } = query;
      // An empty search fits every material, since every text includes the empty one.
      const text = search.trim().toLowerCase();
      const fitting = world.materials
        .all(restaurant._id)
        .filter((material) => !category || material.category === category)
        .filter(({ name, name_en, name_hi }) =>
          [name, name_en, name_hi].some((one) => one.toLowerCase().includes(text)),
        );
      // Cut after sorting and before the views are made, so the limit keeps the first names.
      // Without a limit 200 are returned, and a request for 5000 gets 2000.
      return materialViews(world, restaurant._id, byName(fitting).slice(0, Math.min(limit, 2000)));
    },
  }),
  route({
    method: 'GET',
    path: '/raw-materials/low-stock',
    right: 'inventory',
    handle: ({ world, restaurant }) =>
      materialViews(world, restaurant._id, byName(world.materials.all(restaurant._id).filter(isLow))),
  }),
  route({
    method: 'GET',
    path: '/raw-materials/reports/usage',
    right: 'inventory',
    query: Type.Object({ days: Type.Optional(Type.Integer({ minimum: 1, maximum: 3660 })) }),
    handle({ world, restaurant, query }) {
      const { days = 7 } = query;
      const movements = world.movements.all(restaurant._id);
      // Names come from the movements: the material itself may be deleted.
      const names = new Map(movements.map(({ rawMaterial }) => [rawMaterial._id, rawMaterial]));
      const usage = [...usageSince(movements, world.now() - days * dayMs)].map(([id, used]) => {
        // The entry exists for certain, as usage and names are built from the same movements.
        const { _id, name, unit } = names.get(id)!;
        return { rawMaterial: { _id, name, unit }, ...used };
      });
      const summary = {
        totalUsed: tidy(usage.reduce((sum, { totalUsed }) => sum + totalUsed, 0)),
        totalWastage: tidy(usage.reduce((sum, { wastage }) => sum + wastage, 0)),
      };
      return { usage, summary };
    },
  }),
  route({
    method: 'GET',
    path: '/raw-materials/transactions/all',
    right: 'inventory',
    query: MovementPage,
    handle({ world, restaurant, query }) {
      const movements = newestFirst(world.movements.all(restaurant._id));
      const fitting = movements.filter(({ type }) => !query.type || type === query.type);
      return pageReply(fitting.map(movementView), query, 20);
    },
  }),
  route({
    method: 'GET',
    path: '/raw-materials/:id/transactions',
    right: 'inventory',
    query: MovementPage,
    handle(call) {
      const { world, restaurant, query } = call;
      // Looks the material up first, so that an unknown id is an error and not an empty page.
      const { _id } = materialOf(call);
      const fitting = newestFirst(world.movements.all(restaurant._id)).filter(
        ({ rawMaterial, type }) => rawMaterial._id === _id && (!query.type || type === query.type),
      );
      return pageReply(fitting.map(movementView), query, 20);
    },
  }),
  route({
    method: 'GET',
    path: '/raw-materials/:id',
    right: 'inventory',
    handle: (call) => materialView(call.world, materialOf(call)),
  }),

  route({
    method: 'POST',
    path: '/raw-materials',
    right: 'inventory',
    body: NewMaterial,
    handle(call) {
      const { world, restaurant, body } = call;
      // The opening stock is taken out of the record and booked below through changeStock, so that
      // the history accounts for it from the start.
      const { currentStock = 0, ...members } = body;
      const name = body.name.trim();
      refuseKnown(call, name);
      const material = insertMaterial(world, { ...members, name, restaurantId: restaurant._id });
      const reason = 'Initial stock';
      changeStock(world, material, currentStock, { type: 'ADJUSTMENT', reason, by: personRef(call.user) });
      return materialView(world, material);
    },
  }),
  route({
    method: 'PUT',
    path: '/raw-materials/:id',
    right: 'inventory',
    body: MaterialChange,
    handle(call) {
      const { world, body } = call;
      const material = materialOf(call);
      // Without a stock in the body the present one is taken, which makes the difference below 0.
      const { currentStock = material.currentStock, ...members } = body;
      const name = (body.name ?? material.name).trim();
      refuseKnown(call, name, material);
      world.materials.patch(material, { ...members, name });
      const reason = 'Stock updated via edit';
      // The body holds the new total, while changeStock takes a change: from 12 to 10 it is -2.
      // This is booked as an adjustment, so it doesn't show up as wastage.
      const difference = currentStock - material.currentStock;
      changeStock(world, material, difference, { type: 'ADJUSTMENT', reason, by: personRef(call.user) });
      return materialView(world, material);
    },
  }),
  route({
    method: 'DELETE',
    path: '/raw-materials/:id',
    right: 'inventory',
    handle(call) {
      const { world, restaurant } = call;
      const material = materialOf(call);
      world.materials.remove(material);
      // The links to dishes go with the material. Its movements stay, and the usage report goes on
      // showing them.
      for (const mapping of world.mappings.all(restaurant._id)) {
        if (mapping.rawMaterialId === material._id) world.mappings.remove(mapping);
      }
    },
  }),
  route({
    method: 'POST',
    path: '/raw-materials/:id/adjust-stock',
    right: 'inventory',
    body: Type.Object({
      quantity: Type.Number({ exclusiveMinimum: 0, maximum: 1e9 }),
      unit: Type.Optional(Text),
      type: OneOf('add', 'reduce'),
      reason: Type.Optional(Type.String({ maxLength: 500 })),
    }),
    handle(call) {
      const { world, body } = call;
      const { quantity, type, reason = '' } = body;
      const material = materialOf(call);
      // Checked before any stock changes, since a quantity meant for another unit would book a
      // wrong amount.
      if (body.unit) refuseOtherUnit(material, body.unit, 'Enter the quantity again.');
      // Only an empty stock is refused here. Taking 5 from 3 goes on to changeStock as -5.
      if (type === 'reduce' && material.currentStock === 0) {
        throw conflict('There is no stock to reduce.');
      }
      // Trimmed first, so a reason of mere spaces is replaced by the usual one.
      const change = { ...adjustment(type, reason.trim()), by: personRef(call.user) };
      changeStock(world, material, type === 'add' ? quantity : -quantity, change);
      return materialView(world, material);
    },
  }),
];
