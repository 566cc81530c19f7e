/*
 * Keeps the list of vendors: reading, adding, changing and hiding them. Texts are trimmed before
 * they are stored, and `view` holds back the internal members from replies. Removal only sets
 * `isHidden`, so a removed vendor leaves the list but can still be read by its id, and orders and
 * bills that name it keep their meaning.
 */
import { Type } from '@sinclair/typebox';
import { type Call, type RouteDefinition, route } from '../core/route';
import type { Vendor } from './types';

/**
 * Asks for one character that isn't a space, so the name can't be empty after trimming.
 */
const Name = Type.String({ pattern: '\\S', maxLength: 200 });
const Text = Type.Optional(Type.String({ maxLength: 500 }));

const view = ({ restaurantId, updatedAt, isHidden, ...vendor }: Vendor) => vendor;

const vendorOf = ({ world, restaurant, params }: Pick<Call, 'world' | 'restaurant' | 'params'>): Vendor =>
  world.vendors.get(restaurant._id, params.id);

export const vendorsRoutes: RouteDefinition[] = [
  route({
    method: 'GET',
    path: '/vendors',
    right: 'inventory',
    query: Type.Object({ limit: Type.Optional(Type.Integer({ minimum: 1 })) }),
    // The limit comes last, so it cuts the sorted list of visible vendors; hidden ones don't use
    // up places.
    handle: ({ world, restaurant, query }) =>
      world.vendors
        .all(restaurant._id)
        .filter(({ isHidden }) => !isHidden)
        .sort((a, b) => a.name.localeCompare(b.name))
        .slice(0, query.limit ?? 200)
        .map(view),
  }),
  route({ method: 'GET', path: '/vendors/:id', right: 'inventory', handle: (call) => view(vendorOf(call)) }),
  route({
    method: 'POST',
    path: '/vendors',
    right: 'inventory',
    body: Type.Object({ name: Name, phone: Text, address: Text }),
    handle({ world, restaurant, body }) {
      const { name, phone = '', address = '' } = body;
      const members = { name: name.trim(), phone: phone.trim(), address: address.trim() };
      // The body has no tax number, so vendors added here start with an empty one.
      const vendor = { ...members, restaurantId: restaurant._id, gstin: '', isHidden: false };
      return view(world.vendors.insert(vendor));
    },
  }),
  route({
    method: 'PUT',
    path: '/vendors/:id',
    right: 'inventory',
    body: Type.Object({ name: Type.Optional(Name), phone: Text, address: Text }),
    handle(call) {
      // Only the members that were sent are changed: a missing phone stays, an empty one clears
      // it.
      const members = Object.fromEntries(
        Object.entries(call.body).map(([key, value]) => [key, value.trim()]),
      );
      return view(call.world.vendors.patch(vendorOf(call), members));
    },
  }),
  route({
    method: 'DELETE',
    path: '/vendors/:id',
    right: 'inventory',
    handle: (call) => void call.world.vendors.patch(vendorOf(call), { isHidden: true }),
  }),
];
