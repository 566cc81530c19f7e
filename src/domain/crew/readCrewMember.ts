/*
 * Turns what the server sends about the crew into the plain types the app works with. Each reader
 * takes an unknown value, sees it as a record through `membersOf` and reads it field by field.
 * `readCrewMember` leans on `readRights` for the permissions and on `flagsOf` for the settings,
 * and puts the default rights in where no list of rights was sent.
 */
import { entityId } from '@/utils/ids';
import { formatDecimal, isRecord, listOf, membersOf, readFlag, textOf, textsIn } from '@/utils/serverValues';
import { DEFAULT_CREW_PERMISSIONS } from './options';
import type { CrewDevice, CrewMember, CrewPerformance } from './types';

/** Rights by their keys; some servers send a record with each. */
export const readRights = (sent: unknown): string[] =>
  textsIn(listOf(sent).map((right) => (isRecord(right) ? (right.key ?? right.name) : right)));

/**
 * The device counts as online only on a clear yes; a missing or unreadable flag means offline.
 */
export function readDevice(sent: unknown): CrewDevice {
  const record = membersOf(sent);
  const { battery, lastSeen } = record;
  // A missing battery level stays null, so that it can't be taken for an empty battery at 0. A
  // numeric `lastSeen` is kept as a number, and an empty text becomes null.
  return {
    _id: entityId(record),
    deviceName: textOf(record.deviceName),
    deviceId: textOf(record.deviceId),
    appVersion: textOf(record.appVersion),
    battery: battery == null ? null : formatDecimal(battery),
    lastSeen: typeof lastSeen === 'number' ? lastSeen : textOf(lastSeen) || null,
    printerName: textOf(record.printerName),
    pendingPrintCount: formatDecimal(record.pendingPrintCount),
    online: readFlag(record.online) === true,
  };
}

export function readPerformance(sent: unknown): CrewPerformance {
  const record = membersOf(sent);
  return {
    ordersAcceptedToday: formatDecimal(record.ordersAcceptedToday),
    ordersPreparedToday: formatDecimal(record.ordersPreparedToday),
    onlineHoursToday: formatDecimal(record.onlineHoursToday),
    pendingPrintCount: formatDecimal(record.pendingPrintCount),
  };
}

/** An account as the server sends it, with a value for whatever it leaves out. */
export function readCrewMember(sent: unknown): CrewMember {
  const record = membersOf(sent);
  // The list wins when it holds anything. Otherwise the one `assignedKitchenId` becomes a list of
  // one, and `kitchenStation` is used when that is empty too.
  const kitchenIds = textsIn(record.kitchenIds);
  // Only a missing or null value falls back to the device's `lastSeen`. An empty text doesn't, and
  // ends as null below.
  const lastActiveAt = record.lastActiveAt ?? membersOf(record.device).lastSeen;
  // `isActive` leans the other way from `isOnline`: an account is active unless the flag reads as
  // false, but online only when `deviceStatus` is exactly 'online'.
  return {
    _id: entityId(record),
    name: textOf(record.name),
    mobile: textOf(record.mobile),
    email: textOf(record.email),
    employeeId: textOf(record.employeeId),
    role: textOf(record.role) || 'crew_member',
    kitchenIds:
      kitchenIds.length > 0
        ? kitchenIds
        : textsIn([textOf(record.assignedKitchenId) || record.kitchenStation]),
    assignedKitchenName: textOf(record.assignedKitchenName),
    // An empty list is an account that may do nothing, and stays one.
    permissions: Array.isArray(record.permissions)
      ? readRights(record.permissions)
      : [...DEFAULT_CREW_PERMISSIONS],
    settings: flagsOf(record.settings),
    isActive: readFlag(record.isActive) !== false,
    isOnline: record.deviceStatus === 'online',
    isPrinterConnected: record.printerStatus === 'connected',
    lastActiveAt: typeof lastActiveAt === 'number' ? lastActiveAt : textOf(lastActiveAt) || null,
    todayOrdersCount: formatDecimal(record.todayOrdersCount),
  };
}

function flagsOf(settings: unknown): Record<string, boolean> {
  const flags = Object.entries(membersOf(settings)).map(([key, value]) => [key, readFlag(value)]);
  // Values that can't be read as a flag lose their key instead of turning into false, so a caller
  // can still tell "not set" from "off". A real false is kept.
  return Object.fromEntries(flags.filter(([, isOn]) => isOn !== undefined));
}
