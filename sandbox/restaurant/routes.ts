/*
 * Reads and changes the restaurant's own record, and lists its next bill number and kitchen
 * printers. A change is first worked out in full beside the stored record, then the difference
 * decides whether this member may make it, and only then is anything written. A value sent back
 * unchanged is therefore open to all staff.
 */
import { Type } from '@sinclair/typebox';
import { isOwner } from '../accounts/rights';
import { ApiError } from '../core/errors';
import { storePicture } from '../core/pictures';
import { type RouteDefinition, route } from '../core/route';
import { FilledText } from '../core/schemas';
import { nextBillNumber } from '../orders/numbers';
import { readPosition } from './position';
import { changeSettings, mayChangeSettings, SettingsChange } from './settings';
import type { Restaurant } from './types';
import { restaurantView } from './view';

const Text = Type.Optional(Type.String({ maxLength: 1000 }));

const notAllowed = () => new ApiError(403, 'FORBIDDEN', 'Your account may not change this.');

export const restaurantRoutes: RouteDefinition[] = [
  route({
    method: 'GET',
    path: '/restaurant',
    right: 'staff',
    handle: ({ world, restaurant }) => restaurantView(world, restaurant),
  }),
  route({
    method: 'PUT',
    path: '/restaurant',
    // What may be changed depends on the member.
    right: 'staff',
    multipart: true,
    body: Type.Object({
      name: Type.Optional(FilledText),
      ownerName: Text,
      phone: Text,
      email: Text,
      address: Text,
      businessAddress: Text,
      gstNumber: Type.Optional(Type.String({ maxLength: 20 })),
      fssaiNumber: Text,
      includeGST: Type.Optional(Type.Boolean()),
      upiId: Text,
      googleReviewLink: Text,
      defaultPrepTime: Type.Optional(Type.Number({ minimum: 0 })),
      latitude: Text,
      longitude: Text,
      settings: Type.Optional(SettingsChange),
    }),
    handle({ world, restaurant, user, body, files }) {
      const { latitude, longitude, gstNumber, includeGST, settings: sent, ...texts } = body;
      const members: Partial<Restaurant> = {
        ...texts,
        ...readPosition({ latitude, longitude }),
      };
      // These two may be sent outside the settings but are kept inside them. They are applied in a
      // step of their own because, sent this way, a change to them is the owner's matter.
      const ofRecord = changeSettings(restaurant.settings, {
        ...(gstNumber === undefined ? {} : { gstNumber }),
        ...(includeGST === undefined ? {} : { includeGST }),
      });
      const settings = changeSettings(ofRecord, sent ?? {});

      // Looks just at the members that were sent. A new logo is not among them yet, hence the
      // separate question below.
      const isChanged = (Object.keys(members) as (keyof Restaurant)[]).some(
        (key) => members[key] !== restaurant[key],
      );
      // Comparing as text counts on changeSettings keeping the order of the members.
      const isOwnersMatter =
        isChanged || files.logo || JSON.stringify(ofRecord) !== JSON.stringify(restaurant.settings);
      if (isOwnersMatter && !isOwner(user)) throw notAllowed();
      if (!mayChangeSettings(user, restaurant.settings, settings)) throw notAllowed();

      if (files.logo) {
        // Both checks must come first, or a refused request would already have lost the old
        // picture.
        world.files.delete(restaurant.logo);
        members.logo = storePicture(world, 'logos', files.logo);
      }
      // The view reads restaurant and not the result, so it relies on patch changing that object
      // in place.
      world.restaurants.patch(restaurant, { ...members, settings });
      return restaurantView(world, restaurant);
    },
  }),
  route({
    method: 'GET',
    path: '/restaurant/next-bill-number',
    right: 'staff',
    handle: ({ world, restaurant }) => ({ billNumber: nextBillNumber(restaurant, world.now()) }),
  }),

  route({
    method: 'GET',
    path: '/kitchen-printers',
    right: 'staff',
    handle: ({ world, restaurant }) =>
      world.kitchenPrinters
        .all(restaurant._id)
        .map(({ restaurantId, createdAt, updatedAt, kitchenId: _id, ...printer }) => ({
          ...printer,
          kitchenId: { _id, name: world.kitchens.find(restaurantId, _id)?.name ?? '' },
        })),
  }),
];
