/*
 * Lists, creates, sends and receives orders. A new order starts as a draft with copies of its
 * vendor and materials; sending marks it, and receipts move it on to partly or fully received
 * while they raise the stock and update the prices. The rules for quantities and averages come
 * from `receiving`, the stock entries from `changeStock`. Replies are built by `purchaseView`,
 * which works out the total each time instead of storing it.
 */
import { Type } from '@sinclair/typebox';
import { round2 } from '@/utils/money';
import { personRef } from '../accounts/people';
import { asDecimals } from '../core/decimals';
import { conflict, invalid } from '../core/errors';
import { type Call, type RouteDefinition, route } from '../core/route';
import { FilledText, OneOf, Paging, pageReply } from '../core/schemas';
import { newestFirst } from '../core/store';
import type { World } from '../core/world';
import { changeStock, refuseOtherUnit } from '../stock/movements';
import { tidy } from '../stock/recipes';
import type { Material } from '../stock/types';
import { pricesAfter, receive } from './receiving';
import type { Purchase, PurchaseLine, Vendor } from './types';

/**
 * Also used for the price in a receipt, so goods can't be received at 0.
 */
const Quantity = Type.Number({ exclusiveMinimum: 0, maximum: 1e9 });

/**
 * The total counts what was ordered, not what came in, and a line without a price adds 0. It is
 * rounded once at the end, so small errors of single lines don't add up.
 */
function purchaseView(world: World, { restaurantId, vendor, items, ...purchase }: Purchase) {
  const total = items.reduce((sum, line) => sum + line.orderedQuantity * (line.purchasePricePerUnit ?? 0), 0);
  const hasIds = world.options.orderRefsAsIds;
  return asDecimals(world, {
    ...purchase,
    vendor: hasIds && vendor ? vendor._id : vendor,
    items: items.map((line) => ({ ...line, ingredient: hasIds ? line.ingredient._id : line.ingredient })),
    totalAmount: round2(total),
  });
}

type Named = Pick<Call, 'world' | 'restaurant' | 'params'>;

const purchaseOf = ({ world, restaurant, params }: Named): Purchase =>
  world.purchases.get(restaurant._id, params.id);

/**
 * Picks the members one by one, so that later changes to the vendor don't reach the order and its
 * other members stay out of it.
 */
export const vendorCopy = ({ _id, name, phone, gstin, address }: Vendor): Purchase['vendor'] => ({
  _id,
  name,
  phone,
  gstin,
  address,
});

/** A line of a new order, with the price that was paid last where one is known. */
export function purchaseLine(
  { _id, name, name_en, unit, lastPurchasePrice, costPerUnit }: Material,
  orderedQuantity: number,
): PurchaseLine {
  // A last price of 0 counts as unknown and falls back to `costPerUnit`. If that is 0 too, the
  // line gets no price member at all.
  const price = lastPurchasePrice || costPerUnit;
  return {
    ingredient: { _id, name, name_en, unit },
    orderedQuantity,
    receivedQuantity: 0,
    ...(price > 0 && { purchasePricePerUnit: price }),
  };
}

/**
 * Takes the last 8 characters of the id, which gives "Received PO 00000005" for the seeded order
 * 5.
 */
export const purchaseReason = ({ _id }: Pick<Purchase, '_id'>): string =>
  `Received PO ${_id.slice(-8).toUpperCase()}`;

export const purchasesRoutes: RouteDefinition[] = [
  route({
    method: 'GET',
    path: '/purchases',
    right: 'inventory',
    query: Type.Composite([
      Paging,
      Type.Object({
        status: Type.Optional(OneOf('draft', 'sent', 'partially_received', 'received', 'cancelled')),
      }),
    ]),
    handle({ world, restaurant, query }) {
      const fitting = newestFirst(world.purchases.all(restaurant._id)).filter(
        ({ status }) => !query.status || status === query.status,
      );
      return pageReply(
        fitting.map((purchase) => purchaseView(world, purchase)),
        query,
        20,
      );
    },
  }),
  route({
    method: 'GET',
    path: '/purchases/:id',
    right: 'inventory',
    handle: (call) => purchaseView(call.world, purchaseOf(call)),
  }),
  route({
    method: 'POST',
    path: '/purchases',
    right: 'inventory',
    body: Type.Object({
      vendorId: Type.Optional(Type.String()),
      items: Type.Array(
        Type.Object({
          ingredientId: FilledText,
          orderedQuantity: Quantity,
          unit: Type.Optional(Type.String({ maxLength: 200 })),
        }),
        { minItems: 1, maxItems: 500 },
      ),
    }),
    handle({ world, restaurant, body }) {
      // Three outcomes: null when no vendor was named, the record, or undefined for an unknown id.
      // Only the last is an error; null is stored as it is.
      const vendor = body.vendorId ? world.vendors.find(restaurant._id, body.vendorId) : null;
      if (vendor === undefined) throw invalid('This vendor is not known.');
      // One line for each material, so that a receipt can name it.
      const quantities = new Map<Material, number>();
      // The map's key is the material object itself, so merging relies on `find` giving the same
      // object for the same id. Two lines of 2 become one of 4, at the place of the first.
      for (const { ingredientId, orderedQuantity, unit } of body.items) {
        const material = world.materials.find(restaurant._id, ingredientId);
        if (!material) throw invalid('This raw material is not known.');
        if (unit) refuseOtherUnit(material, unit, 'Remove it from the order, and add it again.');
        quantities.set(material, tidy((quantities.get(material) ?? 0) + orderedQuantity));
      }
      const items = [...quantities].map(([material, quantity]) => purchaseLine(material, quantity));
      const purchase = world.purchases.insert({
        restaurantId: restaurant._id,
        status: 'draft',
        vendor: vendor && vendorCopy(vendor),
        items,
      });
      return purchaseView(world, purchase);
    },
  }),
  route({
    method: 'POST',
    path: '/purchases/:id/send',
    right: 'inventory',
    handle(call) {
      const purchase = purchaseOf(call);
      // Only a draft changes. An order in another status is returned as it is, without an error,
      // so sending twice does no more than sending once.
      if (purchase.status === 'draft') call.world.purchases.patch(purchase, { status: 'sent' });
      return purchaseView(call.world, purchase);
    },
  }),
  route({
    method: 'POST',
    path: '/purchases/:id/receive',
    right: 'inventory',
    body: Type.Object({
      items: Type.Array(
        Type.Object({
          ingredientId: FilledText,
          receivedQuantity: Quantity,
          purchasePricePerUnit: Quantity,
        }),
        { minItems: 1, maxItems: 500 },
      ),
    }),
    handle(call) {
      const { world, restaurant, user, body } = call;
      const purchase = purchaseOf(call);
      // Must come first: it throws for materials that aren't on the order, which is why the `!`
      // below holds. It works on copies, so a refusal further down leaves the order as it was.
      const received = receive(purchase, body.items);
      // Gathers all materials before one is changed, so that a deleted material or a changed unit
      // in the last line still stops the whole receipt.
      const arrivals = body.items.map((arrival) => {
        const material = world.materials.find(restaurant._id, arrival.ingredientId);
        const { ingredient } = purchase.items.find((line) => line.ingredient._id === arrival.ingredientId)!;
        if (!material) throw conflict(`${ingredient.name} was deleted meanwhile.`);
        refuseOtherUnit(material, ingredient.unit, 'Leave it out here, and add it to the stock by hand.');
        return { ...arrival, material };
      });

      // Nothing may fail from here on: the books are changed.
      const by = personRef(user);
      const reason = purchaseReason(purchase);
      // The prices come before the stock, because `pricesAfter` weighs the old average by the
      // stock without this arrival. With the stock raised first, the new goods would count twice.
      for (const { material, receivedQuantity, purchasePricePerUnit } of arrivals) {
        world.materials.patch(material, pricesAfter(material, receivedQuantity, purchasePricePerUnit));
        changeStock(world, material, receivedQuantity, { type: 'PURCHASE', reason, by });
      }
      // The order gets its new lines and status last, once the stock holds the goods.
      return purchaseView(world, world.purchases.patch(purchase, received));
    },
  }),
];
