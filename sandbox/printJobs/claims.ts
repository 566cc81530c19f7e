import { isoTime } from '../core/time';
import type { World } from '../core/world';
import type { PrintClaim } from './types';

const leaseMs = 180 * 1000;

/** Who holds a key now. A lease that ran out holds nothing. */
export function claimOf(world: World, restaurantId: string, claimKey: string): PrintClaim | undefined {
  const claim = world.printClaims.all(restaurantId).find((one) => one.claimKey === claimKey);
  const isLive = claim && (claim.expiresAt === null || Date.parse(claim.expiresAt) > world.now());
  return isLive ? claim : undefined;
}

/** true when the key is the device's own now. */
export function claimKey(world: World, restaurantId: string, key: string, deviceId: string): boolean {
  const holder = claimOf(world, restaurantId, key);
  if (holder) {
    if (holder.deviceId === deviceId && holder.expiresAt !== null) {
      world.printClaims.patch(holder, { expiresAt: isoTime(world.now() + leaseMs) });
    }
    return holder.deviceId === deviceId;
  }
  const job = world.printJobs.all(restaurantId).find((one) => one.dispatchKey === key);
  // Nothing is left to print: its lines went out on another ticket, or nobody wants them any more.
  if (job?.state === 'PRINTED' || job?.state === 'CLOSED') return false;
  freeKey(world, restaurantId, key);
  world.printClaims.insert({
    restaurantId,
    claimKey: key,
    deviceId,
    expiresAt: isoTime(world.now() + leaseMs),
  });
  return true;
}

/** Frees a key that is leased; one whose ticket is printed stays with its device. */
export function freeKey(world: World, restaurantId: string, key: string, deviceId?: string): void {
  for (const claim of world.printClaims.all(restaurantId)) {
    const isMeant = claim.claimKey === key && claim.expiresAt !== null;
    if (isMeant && (deviceId === undefined || claim.deviceId === deviceId)) world.printClaims.remove(claim);
  }
}

/** The ticket is printed: its key stays with the device that holds it. */
export function keepKey(world: World, restaurantId: string, key: string): void {
  const claim = claimOf(world, restaurantId, key);
  if (claim) world.printClaims.patch(claim, { expiresAt: null });
}
