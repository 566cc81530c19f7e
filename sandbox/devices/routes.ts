/*
 * Records which session receives push messages on a device and how each device is doing, and
 * reports the latter to the owner. Registering writes push bindings and the heartbeat writes
 * device records; neither touches the other's store. Whether a device is online is not stored but
 * judged from its last heartbeat at each status request, so nothing has to run when a device falls
 * silent.
 */
import { Type } from '@sinclair/typebox';
import { type RouteDefinition, route } from '../core/route';
import { FilledText } from '../core/schemas';
import { compareTimes, dayMs, isoTime, localDate, localMoment } from '../core/time';
import { isOnline, onlineTimeToday } from './online';

const Flag = Type.Optional(Type.Boolean());
const Text = Type.Optional(Type.String({ maxLength: 200 }));

export const devicesRoutes: RouteDefinition[] = [
  route({
    method: 'POST',
    path: '/devices/register',
    right: 'staff',
    body: Type.Object({ token: FilledText, platform: Text }),
    handle({ world, restaurant, user, session, body }) {
      const { token, platform = 'android' } = body;
      // Whoever signs in on a device takes it over, also from another restaurant: its earlier user's messages must not
      // arrive there.
      for (const binding of world.pushBindings.everything()) {
        // The loop goes on after a match, and the new binding is inserted only afterwards. So
        // registering again leaves one binding per token, not a second one.
        if (binding.token === token) world.pushBindings.remove(binding);
      }
      const owner = { restaurantId: restaurant._id, userId: user._id, sessionId: session.id };
      world.pushBindings.insert({ ...owner, token, platform });
    },
  }),
  route({
    method: 'POST',
    path: '/devices/heartbeat',
    right: 'staff',
    body: Type.Object({
      deviceId: FilledText,
      platform: Text,
      fcmRegistered: Flag,
      fcmTokenPrefix: Text,
      printerConnected: Flag,
      kotAutoPrintEnabled: Flag,
    }),
    handle({ world, restaurant, user, body }) {
      const now = world.now();
      const known = world.devices.all(restaurant._id).find((device) => device.deviceId === body.deviceId);
      const midnightMs = localMoment(localDate(now));
      // The online time must be worked out before the patch, since it needs the previous
      // `lastSeenAt` and `userId`. Within one day, a beat 60 seconds after the same user's last
      // one adds 60,000 ms; after a gap of 200 seconds it adds nothing. Flags left out become
      // false rather than keeping their earlier value.
      const beat = {
        deviceId: body.deviceId,
        platform: body.platform ?? 'android',
        fcmRegistered: body.fcmRegistered ?? false,
        fcmTokenPrefix: body.fcmTokenPrefix ?? '',
        printerConnected: body.printerConnected ?? false,
        kotAutoPrintEnabled: body.kotAutoPrintEnabled ?? false,
        userId: user._id,
        lastSeenAt: isoTime(now),
        onlineTodayMs: known ? onlineTimeToday(known, user._id, now, midnightMs) : 0,
      };
      // Keeps one record per `deviceId` within a restaurant.
      if (known) world.devices.patch(known, beat);
      else world.devices.insert({ restaurantId: restaurant._id, ...beat });
    },
  }),
  route({
    method: 'GET',
    path: '/devices/status',
    right: 'owner',
    handle({ world, restaurant }) {
      const sinceMs = (lastSeenAt: string) => world.now() - Date.parse(lastSeenAt);
      // Devices silent for more than 7 days are left out, and so are missing from `deviceCount`
      // too.
      const devices = world.devices
        .all(restaurant._id)
        .filter((device) => sinceMs(device.lastSeenAt) <= 7 * dayMs)
        .sort((a, b) => compareTimes(b.lastSeenAt, a.lastSeenAt))
        .map((device) => ({
          deviceId: device.deviceId,
          platform: device.platform,
          online: isOnline(world, device),
          printerConnected: device.printerConnected,
          fcmRegistered: device.fcmRegistered,
          kotAutoPrintEnabled: device.kotAutoPrintEnabled,
          secondsSinceLastSeen: Math.floor(sinceMs(device.lastSeenAt) / 1000),
        }));
      // A printer is ready only if the device that reported it is online itself; the last word of
      // a silent device does not count. Without devices both answers are false.
      return {
        anyOnline: devices.some((device) => device.online),
        anyPrinterReady: devices.some((device) => device.online && device.printerConnected),
        deviceCount: devices.length,
        devices,
      };
    },
  }),
];
