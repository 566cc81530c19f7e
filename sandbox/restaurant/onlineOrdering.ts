/*
 * Serves the two sides of ordering online: the store page with its links, and the delivery
 * settings. Changes arrive with optional members, are laid over what the restaurant already has,
 * and are stored with one patch. Both sides answer through a view function, so reading and writing
 * give the same shape.
 */
import { randomBytes } from 'node:crypto';
import { Type } from '@sinclair/typebox';
import { merge } from '../core/merge';
import { type Call, type RouteDefinition, route } from '../core/route';
import { localDate } from '../core/time';
import { isOnlineOrder } from '../orders/rules';
import { storeSlug } from './defaults';
import { readPosition } from './position';
import { type Restaurant, weekdays } from './types';

const Flag = Type.Optional(Type.Boolean());
const Amount = Type.Optional(Type.Number({ minimum: 0 }));
const Text = Type.Optional(Type.String({ maxLength: 1000 }));
/** `title` names it when it is refused. */
const ClockText = (title: string) =>
  Type.Optional(Type.String({ pattern: '^([01]?\\d|2[0-3]):[0-5]\\d$', title }));

/**
 * The names match those of the store's settings, because the body is spread over them as it is.
 */
export const StoreChange = Type.Object({
  enableCounterPickup: Flag,
  requireCustomerName: Flag,
  pickupTokenPrefix: Type.Optional(Type.String({ pattern: '^[A-Z0-9]{1,3}$' })),
  allowDineInWithoutTable: Flag,
  enableTakeaway: Flag,
  enableDineIn: Flag,
  autoConfirmOrders: Flag,
  instantKot: Flag,
  allowOnlinePayment: Flag,
  allowPayAtCounter: Flag,
});

/**
 * For "friday" the titles read "Opening time on Friday" and "Closing time on Friday", which is
 * what a refusal names. Each time is checked by itself, so closing may be earlier than opening.
 */
function hoursOf(weekday: string) {
  const day = weekday.charAt(0).toUpperCase() + weekday.slice(1);
  const [open, close] = [ClockText(`Opening time on ${day}`), ClockText(`Closing time on ${day}`)];
  return Type.Optional(Type.Object({ open, close, closed: Flag }));
}

/**
 * The position comes as texts since an empty one clears it; readPosition turns them into numbers
 * or null.
 */
const DeliveryChange = Type.Object({
  address: Text,
  businessAddress: Text,
  city: Text,
  area: Text,
  pincode: Text,
  latitude: Text,
  longitude: Text,
  onlineOrdering: Type.Optional(
    Type.Object({
      acceptOnlineOrders: Flag,
      isOpen: Flag,
      temporarilyClosed: Flag,
      busyMode: Flag,
      cloudKitchen: Flag,
      enablePickup: Flag,
      enableDelivery: Flag,
      enableDineIn: Flag,
      deliveryRadiusKm: Amount,
      minOrderAmount: Amount,
      deliveryCharge: Amount,
      freeDeliveryAbove: Amount,
      preparationTimeMinutes: Amount,
      maxOrdersPerHour: Amount,
      serviceablePincodes: Type.Optional(Type.Union([Type.Array(Type.String()), Type.String()])),
      businessHours: Type.Optional(
        Type.Object(Object.fromEntries(weekdays.map((day) => [day, hoursOf(day)]))),
      ),
    }),
  ),
});

/** The ordering page of the restaurant, its links, and pictures of their codes on the host that was asked. */
function storeView({ world, headers }: Pick<Call, 'world' | 'headers'>, { _id, store }: Restaurant) {
  // The link is encoded whole, or its own slashes and signs would mix with those of the picture's
  // address.
  const picture = (link: string) =>
    `http://${headers.host}/v1/create-qr-code/?size=300x300&data=${encodeURIComponent(link)}`;
  const publicStoreUrl = `${world.publicSite}/store/${store.slug}`;
  const counterQrUrl = `${world.publicSite}/qr/global/${_id}`;
  return {
    slug: store.slug,
    publicStoreUrl,
    qrCodeUrl: picture(publicStoreUrl),
    counterQrUrl,
    counterQrCodeUrl: picture(counterQrUrl),
    settings: store.settings,
  };
}

/**
 * An empty business address falls back to the other one. Both names are answered with the same
 * text, whichever of them was filled.
 */
function deliveryView(restaurant: Restaurant) {
  const { city, area, pincode, latitude, longitude, delivery } = restaurant;
  const address = restaurant.businessAddress || restaurant.address;
  return {
    address,
    businessAddress: address,
    city,
    area,
    pincode,
    latitude,
    longitude,
    onlineOrdering: delivery,
  };
}

export const onlineOrderingRoutes: RouteDefinition[] = [
  route({
    method: 'GET',
    path: '/online-ordering/dashboard',
    right: 'staff',
    handle(call) {
      const { world, restaurant } = call;
      // This is the calendar's date, even while a business day from yesterday is open.
      const today = localDate(world.now());
      const orders = world.orders
        .all(restaurant._id)
        .filter(
          (order) =>
            isOnlineOrder(order) && order.status !== 'cancelled' && localDate(order.createdAt) === today,
        );
      // Rounded once, after adding: three orders of 10.4 make 31, where rounding each would make
      // 30.
      return {
        restaurant: { _id: restaurant._id, name: restaurant.name },
        store: storeView(call, restaurant),
        dashboard: {
          ordersToday: orders.length,
          revenueToday: Math.round(orders.reduce((sum, { totalAmount }) => sum + totalAmount, 0)),
        },
      };
    },
  }),
  route({
    method: 'PATCH',
    path: '/online-ordering/settings',
    right: 'admin',
    body: StoreChange,
    handle({ world, restaurant, body }) {
      // Both levels are spread, so the slug and the settings that were not sent survive.
      const store = { ...restaurant.store, settings: { ...restaurant.store.settings, ...body } };
      return world.restaurants.patch(restaurant, { store }).store.settings;
    },
  }),
  route({
    method: 'POST',
    path: '/online-ordering/regenerate',
    right: 'admin',
    handle(call) {
      const { world, restaurant } = call;
      // Three random bytes add six hex digits. The slug starts from the name each time, so endings
      // do not pile up. The counter's link is built from the id and stays the same.
      const slug = `${storeSlug(restaurant.name)}-${randomBytes(3).toString('hex')}`;
      return storeView(call, world.restaurants.patch(restaurant, { store: { ...restaurant.store, slug } }));
    },
  }),

  route({
    method: 'GET',
    path: '/restaurant/online-ordering',
    right: 'admin',
    handle: ({ restaurant }) => deliveryView(restaurant),
  }),
  route({
    method: 'PUT',
    path: '/restaurant/online-ordering',
    right: 'admin',
    body: DeliveryChange,
    handle({ world, restaurant, body }) {
      // The coordinates must not remain among the texts, as the record holds them as numbers.
      const { latitude, longitude, address, onlineOrdering = {}, ...texts } = body;
      const { serviceablePincodes: pincodes, ...values } = onlineOrdering;
      // " 411038, ,411001" becomes two pincodes, since blank pieces are dropped. An empty text
      // gives an empty list and clears them; nothing sent leaves the member out, so the old list
      // stays.
      const list = typeof pincodes === 'string' ? pincodes.split(',') : pincodes;
      const delivery = merge(restaurant.delivery, {
        ...values,
        ...(list ? { serviceablePincodes: list.map((text) => text.trim()).filter(Boolean) } : {}),
      });
      // The texts are spread after the address, so a businessAddress sent beside it wins. A bad
      // position throws while the argument is being built, before patch is called.
      return deliveryView(
        world.restaurants.patch(restaurant, {
          // Guests see one address; both names may carry it.
          ...(address === undefined ? {} : { address, businessAddress: address }),
          ...texts,
          ...readPosition({ latitude, longitude }),
          delivery,
        }),
      );
    },
  }),
];
