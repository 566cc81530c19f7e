/*
 * Records WhatsApp receipts for orders and keeps the restaurant's settings for them. Both sending
 * routes settle which order is meant and leave the rest to `deliver`, which combines the device's
 * wish with what `entitlements` allows. The settings routes answer with the same `entitlements`,
 * so a device sees the mode that a send would get.
 */
import { type Static, Type } from '@sinclair/typebox';
import { invalid } from '../core/errors';
import { type Call, type RouteDefinition, route } from '../core/route';
import { FilledText, OneOf } from '../core/schemas';
import type { Restaurant } from '../restaurant/types';
import type { DeliveryMode } from './types';

const Mode = OneOf('device_share', 'cloud_api');

const Receipt = Type.Object({
  clientDeliveryId: FilledText,
  clientOrderId: Type.Optional(Type.String()),
  orderId: Type.Optional(Type.String()),
  customerPhone: Type.String({ pattern: '^\\D*(\\d\\D*){10,15}$' }),
  deliveryMode: Type.Optional(Mode),
});

function entitlements({ receipts }: Restaurant) {
  // `cloudApiEntitled` is taken out so that it isn't shown among the settings; it shows only
  // through `effectiveMode`.
  const { cloudApiEntitled, ...settings } = receipts;
  const effectiveMode: DeliveryMode = cloudApiEntitled ? settings.deliveryMode : 'device_share';
  return { effectiveMode, settings };
}

/** Nothing really leaves the sandbox. A known `clientDeliveryId` gives the receipt that is there. */
function deliver(
  { world, restaurant }: Call,
  { deliveryMode: wantedMode = 'device_share', clientOrderId, ...sent }: Static<typeof Receipt>,
  orderId: string | null,
) {
  const { effectiveMode } = entitlements(restaurant);
  // The restaurant's mode can turn a wish for the cloud into `device_share`, but never the other
  // way round: a device that wants to share the receipt itself does so even where the cloud is
  // allowed.
  const deliveryMode = wantedMode === 'cloud_api' ? effectiveMode : wantedMode;
  // A repeat gets the stored receipt as it is, with the mode of its first send, even if the
  // settings or the rest of the body have changed since.
  const delivery =
    world.receiptDeliveries
      .all(restaurant._id)
      .find(({ clientDeliveryId }) => clientDeliveryId === sent.clientDeliveryId) ??
    world.receiptDeliveries.insert({
      ...sent,
      orderId,
      clientOrderId: clientOrderId ?? null,
      wantedMode,
      restaurantId: restaurant._id,
      deliveryMode,
      state: deliveryMode === 'cloud_api' ? 'sent' : 'recorded',
    });
  // `cloud` is there only if the device wanted the cloud. A wish for `cloud_api` that ended as
  // `device_share` gives `success: false`.
  return {
    jobId: delivery._id,
    deliveryMode: delivery.deliveryMode,
    ...(delivery.wantedMode === 'cloud_api' && { cloud: { success: delivery.deliveryMode === 'cloud_api' } }),
  };
}

export const receiptsRoutes: RouteDefinition[] = [
  route({
    method: 'POST',
    path: '/orders/:id/receipt-delivery/whatsapp',
    right: 'staff',
    body: Receipt,
    handle(call) {
      const order = call.world.orders.get(call.restaurant._id, call.params.id);
      return deliver(call, call.body, order._id);
    },
  }),
  route({
    method: 'POST',
    path: '/receipt-delivery/whatsapp',
    right: 'staff',
    body: Receipt,
    handle(call) {
      const { orderId } = call.body;
      // An empty `orderId` counts like a missing one: it isn't looked up and is stored as null.
      if (orderId && !call.world.orders.find(call.restaurant._id, orderId)) {
        throw invalid('This order is not known.');
      }
      return deliver(call, call.body, orderId || null);
    },
  }),
  route({
    method: 'POST',
    path: '/receipt-delivery/whatsapp/:jobId/device-opened',
    right: 'staff',
    handle({ world, restaurant, params }) {
      const delivery = world.receiptDeliveries.get(restaurant._id, params.jobId);
      // Only a recorded receipt becomes opened. One that was sent stays sent, and a second call
      // changes nothing.
      if (delivery.state === 'recorded') world.receiptDeliveries.patch(delivery, { state: 'opened' });
    },
  }),
  route({
    method: 'GET',
    path: '/receipt-delivery/whatsapp/entitlements',
    right: 'staff',
    handle: ({ restaurant }) => entitlements(restaurant),
  }),
  route({
    method: 'PUT',
    path: '/receipt-delivery/whatsapp/settings',
    // Everybody opens the screen that shows these switches.
    right: 'staff',
    body: Type.Partial(
      Type.Object({
        enabled: Type.Boolean(),
        defaultOn: Type.Boolean(),
        requireConfirmation: Type.Boolean(),
        deliveryMode: Mode,
      }),
    ),
    handle({ world, restaurant, body }) {
      // Patching replaces `receipts` as a whole, so the old values are spread first to keep the
      // switches that the body leaves out.
      world.restaurants.patch(restaurant, { receipts: { ...restaurant.receipts, ...body } });
      // Reads the record again after the patch; the reply is right because `patch` changes this
      // same object.
      return entitlements(restaurant);
    },
  }),
];
