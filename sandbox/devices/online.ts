import type { World } from '../core/world';
import type { Device } from './types';

/** Devices send a heartbeat every minute; one that stays away longer than this is off. */
export const onlineMs = 150 * 1000;

export const isOnline = (world: World, device: Device): boolean =>
  world.now() - Date.parse(device.lastSeenAt) < onlineMs;

/** What a device was on today, with the heartbeat that comes in now. */
export function onlineTimeToday(device: Device, userId: string, nowMs: number, midnightMs: number): number {
  const lastSeenMs = Date.parse(device.lastSeenAt);
  const before = device.userId === userId && lastSeenMs >= midnightMs ? (device.onlineTodayMs ?? 0) : 0;
  const sinceLastMs = nowMs - Math.max(lastSeenMs, midnightMs);
  const wasOn = device.userId === userId && nowMs - lastSeenMs < onlineMs;
  return before + (wasOn ? sinceLastMs : 0);
}
