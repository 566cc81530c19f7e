import { isoTime } from '../core/time';
import type { World } from '../core/world';
import type { PrintClaim } from './types';

const leaseMs = 180 * 1000;

const idOf = (restaurantId: string, key: string) => `${restaurantId} ${key}`;

/** Which device holds a key now. A claim that has run out doesn't count. */
export function claimOf(world: World, restaurantId: string, key: string): PrintClaim | undefined {
  const claim = world.printClaims.find(restaurantId, idOf(restaurantId, key));
  const isLive = claim && (claim.expiresAt === null || Date.parse(claim.expiresAt) > world.now());
  return isLive ? claim : undefined;
}

/** True when the device holds the key now. */
export function claimKey(world: World, restaurantId: string, key: string, deviceId: string): boolean {
  const holder = claimOf(world, restaurantId, key);
  if (holder && (holder.deviceId !== deviceId || holder.expiresAt === null)) {
    return holder.deviceId === deviceId;
  }
  const expiresAt = isoTime(world.now() + leaseMs);
  if (holder) world.printClaims.patch(holder, { expiresAt });
  else world.printClaims.insert({ _id: idOf(restaurantId, key), restaurantId, deviceId, expiresAt });
  return true;
}

/** Frees a key that was claimed for a while. If its ticket was printed, the key stays with its device. */
export function freeKey(world: World, restaurantId: string, key: string, deviceId?: string): void {
  const claim = claimOf(world, restaurantId, key);
  const isMeant = claim && (deviceId === undefined || claim.deviceId === deviceId);
  if (isMeant && claim.expiresAt !== null) world.printClaims.remove(claim);
}

/** The ticket is printed: its key stays with the device that holds it. */
export function keepKey(world: World, restaurantId: string, key: string): void {
  const claim = claimOf(world, restaurantId, key);
  if (claim) world.printClaims.patch(claim, { expiresAt: null });
}
