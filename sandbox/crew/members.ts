/*
 * Works out what an owner sees of a kitchen account beyond its stored fields: whether it is
 * online, whether it has a printer, its work today and the tickets that wait for it. Nothing is
 * stored here; the figures are derived from the world at each call, so they follow its clock.
 */
import type { User } from '../accounts/types';
import { compareTimes } from '../core/time';
import type { World } from '../core/world';
import { isOnline } from '../devices/online';
import type { Device } from '../devices/types';
import { stationsWithCook } from '../orders/kitchen';
import { stationOf } from '../orders/stations';
import { openTickets, ticketLines } from '../printJobs/tickets';
import { workToday } from './work';

/** The devices that an account used last, newest first. */
export const devicesOf = (world: World, user: User): Device[] =>
  world.devices
    .all(user.restaurantId)
    .filter((device) => device.userId === user._id)
    .sort((a, b) => compareTimes(b.lastSeenAt, a.lastSeenAt));

/** Tickets that wait for a printer and hold something for this account's station. */
export function countWaitingTickets(world: World, { restaurantId, kitchenStation }: User): number {
  // Where a line is cooked depends on which stations have a cook, so hiring or removing one can
  // change this count without a new ticket.
  const staffed = stationsWithCook(world, restaurantId);
  // A ticket with three lines for the station counts once; one with lines for two stations counts
  // for both.
  return openTickets(world, restaurantId).filter((job) =>
    ticketLines(world, job).some((line) => stationOf(line, staffed) === kitchenStation),
  ).length;
}

/** A kitchen staff account as its owner sees it. */
export function memberView(world: World, user: User) {
  // Newest first, which `lastActiveAt` relies on when it takes the first device, online or not.
  const devices = devicesOf(world, user);
  const online = devices.filter((device) => isOnline(world, device));
  return {
    _id: user._id,
    name: user.name,
    mobile: user.phone,
    email: user.email,
    employeeId: user.crew?.employeeId ?? '',
    role: user.crew?.role ?? 'crew_member',
    kitchenIds: user.crew?.kitchenIds ?? [],
    assignedKitchenName: user.assignedKitchenName,
    permissions: user.permissions,
    settings: user.crew?.settings ?? {},
    isActive: user.isActive,
    deviceStatus: online.length > 0 ? 'online' : 'offline',
    printerStatus: online.some((device) => device.printerConnected) ? 'connected' : 'disconnected',
    lastActiveAt: devices[0]?.lastSeenAt ?? null,
    todayOrdersCount: workToday(world, user).orders,
  };
}
