/*
 * Turns a stored restaurant into what clients see, naming the outer members one by one, so a newly
 * stored member stays hidden until it is added here. The settings are spread whole, with
 * `includeGST` and the next bill number added. The latter is worked out anew on each call from the
 * world's clock.
 */
import type { World } from '../core/world';
import { nextBillNumber } from '../orders/numbers';
import type { Restaurant } from './types';

export function restaurantView(world: World, restaurant: Restaurant) {
  const { settings, latitude, longitude } = restaurant;
  return {
    _id: restaurant._id,
    name: restaurant.name,
    ownerName: restaurant.ownerName,
    phone: restaurant.phone,
    email: restaurant.email,
    address: restaurant.address,
    businessAddress: restaurant.businessAddress,
    gstNumber: settings.gstNumber,
    fssaiNumber: restaurant.fssaiNumber,
    includeGST: settings.gstEnabled,
    upiId: restaurant.upiId,
    googleReviewLink: restaurant.googleReviewLink,
    defaultPrepTime: restaurant.defaultPrepTime,
    logo: restaurant.logo,
    latitude,
    longitude,
    location: latitude === null || longitude === null ? null : { coordinates: [longitude, latitude] },
    timezone: 'Asia/Kolkata',
    settings: {
      ...settings,
      includeGST: settings.gstEnabled,
      nextBillNumber: nextBillNumber(restaurant, world.now()),
    },
  };
}
