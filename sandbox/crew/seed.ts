/*
 * Fills the main restaurant with sample devices and with the kitchen's work on today's orders.
 * Times are set back from the world's clock, so the sample looks equally fresh whatever time the
 * clock shows. The orders must be in the world before `seedCrew` runs, because the work is derived
 * from them.
 */
import type { KitchenStation } from '../accounts/types';
import { mainRestaurantId, seedId } from '../core/seeding';
import { dayMs, hourMs, isoTime, localDate, minuteMs } from '../core/time';
import type { World } from '../core/world';
import type { Device } from '../devices/types';

/**
 * `user` is the number that `seedId` takes, and `agoMs` says how long ago the device was last
 * seen.
 */
interface SampleDevice extends Partial<Device> {
  deviceName: string;
  user: number;
  agoMs: number;
}

/**
 * The position gives the id, so new devices belong at the end; one put in between would shift the
 * ids after it.
 */
const devices: SampleDevice[] = [
  { deviceName: 'Kitchen tablet', user: 7, agoMs: 3 * hourMs, battery: 76, printerName: 'Kitchen 80' },
  { deviceName: 'Bar phone', user: 8, agoMs: 0, battery: 12 },
  { deviceName: 'Pass tablet', user: 11, agoMs: 0, battery: 91, printerName: 'Kitchen 80' },
  { deviceName: 'Old phone', user: 11, agoMs: 6 * dayMs },
  { deviceName: 'Packing phone', user: 12, agoMs: 2 * dayMs, fcmRegistered: false },
  { deviceName: 'Counter tablet', user: 5, agoMs: 0, kotAutoPrintEnabled: true, printerConnected: true },
];

function seedDevices(world: World): void {
  // `members` is spread last and so overrides the defaults. A named printer counts as connected,
  // while the counter tablet says so itself without naming one.
  devices.forEach(({ deviceName, user, agoMs, ...members }, index) => {
    world.devices.insert({
      _id: seedId('devices', index + 1),
      restaurantId: mainRestaurantId,
      deviceId: deviceName.toLowerCase().replace(' ', '-'),
      deviceName,
      userId: seedId('users', user),
      platform: 'android',
      appVersion: '2.3.116',
      fcmRegistered: true,
      fcmTokenPrefix: '',
      printerConnected: members.printerName !== undefined,
      kotAutoPrintEnabled: members.printerName !== undefined,
      lastSeenAt: isoTime(world.now() - agoMs),
      ...members,
    });
  });
}

/**
 * A station missing here gets no work: dessert lines are passed over.
 */
const cooks: Partial<Record<KitchenStation, number>> = { kitchen: 7, bar: 8 };

/** The kitchen and the bar had every order in hand that is finished today. */
function seedWork(world: World): void {
  const today = localDate(world.now());
  const finished = world.orders
    .all(mainRestaurantId)
    .filter(({ status, createdAt }) => status === 'completed' && localDate(createdAt) === today);
  for (const { _id: orderId, createdAt, items } of finished) {
    // A set, so three bar lines in one order make one pair of changes, not three.
    for (const station of new Set(items.map((line) => line.kitchenStation as KitchenStation))) {
      const cook = cooks[station];
      if (!cook) continue;
      const change = { restaurantId: mainRestaurantId, userId: seedId('users', cook), orderId };
      // Never later than now: for an order placed 5 minutes ago, "ready" is set to now and not 10
      // minutes ahead.
      const after = (minutes: number) =>
        isoTime(Math.min(world.now(), Date.parse(createdAt) + minutes * minuteMs));
      world.statusChanges.insert({ ...change, status: 'preparing', createdAt: after(2) });
      world.statusChanges.insert({ ...change, status: 'ready', createdAt: after(15) });
    }
  }
}

export function seedCrew(world: World): void {
  seedDevices(world);
  seedWork(world);
}
