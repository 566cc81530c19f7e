/*
 * Stores posted bills and gives them back one by one or in pages, newest first. A body passes the
 * `Entry` schema, then the vendor check, then `rounded`, and lands in `world.purchaseEntries`;
 * replies go through `view`. The amounts are the sender's own: nothing here adds up the lines or
 * compares them with the summary.
 */
import { Type } from '@sinclair/typebox';
import { round2 } from '@/utils/money';
import { asDecimals } from '../core/decimals';
import { invalid } from '../core/errors';
import { type RouteDefinition, route } from '../core/route';
import { OneOf, Paging, pageReply } from '../core/schemas';
import { newestFirst } from '../core/store';
import type { World } from '../core/world';
import type { PurchaseEntry } from './types';

const Text = Type.String({ maxLength: 500 });
const Amount = Type.Number({ minimum: 0, maximum: 1e12 });
const taxes = { taxable: Amount, cgst: Amount, sgst: Amount, igst: Amount };

export const Entry = Type.Object({
  supplierId: Type.Optional(Text),
  supplierName: Text,
  gstin: Type.Optional(Text),
  invoiceNumber: Type.Optional(Text),
  invoiceDate: Text,
  purchaseType: OneOf('Credit', 'Cash'),
  paymentStatus: OneOf('Unpaid', 'Paid', 'Partial'),
  isInterState: Type.Boolean(),
  items: Type.Array(
    Type.Object({
      itemName: Text,
      itemId: Text,
      qty: Type.Number({ exclusiveMinimum: 0, maximum: 1e9 }),
      unit: Text,
      purchasePrice: Amount,
      gstPct: Type.Number({ minimum: 0, maximum: 100 }),
      ...taxes,
      total: Amount,
    }),
    { minItems: 1, maxItems: 500 },
  ),
  summary: Type.Object({ ...taxes, grandTotal: Amount, paidAmount: Amount, balanceAmount: Amount }),
  paidAmount: Amount,
});

/** Quantities and the prices of small units, such as a gram, need more than 2 decimals. */
const exact = ['qty', 'purchasePrice', 'gstPct'];

/**
 * Rounds only the numbers directly inside one object. Nested arrays and objects pass through
 * unchanged, so `items` and `summary` need calls of their own. A `taxable` of 404.999 becomes 405,
 * while a `purchasePrice` of 0.045 stays.
 */
const rounded = <T extends object>(members: T): T =>
  Object.fromEntries(
    Object.entries(members).map(([key, value]) => [
      key,
      typeof value === 'number' && !exact.includes(key) ? round2(value) : value,
    ]),
  ) as T;

/**
 * Takes out the members that replies don't show before the numbers get the form that the world's
 * options ask for.
 */
const view = (world: World, { restaurantId, updatedAt, ...entry }: PurchaseEntry) => asDecimals(world, entry);

/** Vendors' bills. They never touch the stock: the goods come in by the receipt of their order. */
export const purchaseEntriesRoutes: RouteDefinition[] = [
  route({
    method: 'GET',
    path: '/purchase-entries',
    right: 'inventory',
    query: Paging,
    handle({ world, restaurant, query }) {
      const entries = newestFirst(world.purchaseEntries.all(restaurant._id));
      return pageReply(
        entries.map((entry) => view(world, entry)),
        query,
        20,
      );
    },
  }),
  route({
    method: 'GET',
    path: '/purchase-entries/:id',
    right: 'inventory',
    handle: ({ world, restaurant, params }) =>
      view(world, world.purchaseEntries.get(restaurant._id, params.id)),
  }),
  route({
    method: 'POST',
    path: '/purchase-entries',
    right: 'inventory',
    body: Entry,
    handle({ world, restaurant, body }) {
      // A missing or empty `supplierId` skips this check: such a bill knows its vendor by
      // `supplierName` alone.
      if (body.supplierId && !world.vendors.find(restaurant._id, body.supplierId)) {
        throw invalid('This vendor is not known.');
      }
      // The first spread still carries `items` and `summary` unrounded, so the members below must
      // come after it to replace them.
      const entry = world.purchaseEntries.insert({
        ...rounded(body),
        items: body.items.map(rounded),
        summary: rounded(body.summary),
        restaurantId: restaurant._id,
      });
      return view(world, entry);
    },
  }),
];
