import { countUnits } from '@/domain/orders/rules/cartLines';
import type { CartLine } from '@/domain/orders/types';
import { isServerReached } from '@/server/offline/askServer';
import { hasInternet } from '@/server/offline/internet';
import { useAuthStore } from '@/server/session/authStore';
import { entityId } from '@/utils/ids';
import { pause } from '@/utils/pause';
import { isRecord, textOf } from '@/utils/serverValues';
import { ticketTableName } from './tickets/orderHead';

/* Where cooks work at displays, each station prints what staff send to it: a waiter's phone needs no printer. */

interface StationTicket {
  tableName: string;
  units: number;
  /** The station prints it. */
  hasTicket: boolean;
  atMs: number;
}

const KEPT_MS = 60_000;
/** From the server's answer to the dishes on: the stations' tickets are told apart from it. */
const PATIENCE_MS = 10_000;
const ANSWERED_WITHIN_MS = 40_000;
const LOOK_MS = 200;

let heard: readonly StationTicket[] = [];

/** Notes what a station is told to cook of the dishes that this user has sent. */
export function noteStationTicket(event: unknown): void {
  const userId = entityId(useAuthStore.getState().user);
  if (!isRecord(event) || !userId || textOf(event.actorUserId) !== userId) return;
  // Without this key the dishes are a guest's, whom this user has accepted: they are printed at the counter.
  if (!textOf(event.dispatchKey)) return;
  const atMs = Date.now();
  const ticket = {
    tableName: ticketTableName(event.tableName),
    units: countUnits(Array.isArray(event.items) ? event.items : []),
    hasTicket: textOf(event.printJobId) !== '',
    atMs,
  };
  heard = [...heard.filter((one) => atMs - one.atMs < KEPT_MS), ticket];
}

/**
 * Whether the stations print all of what was sent from a table. Waits until the server has told, which on a slow line takes a
 * while, but not for one that is out of reach: a waiter who knows at once can go to the kitchen. `isAnswered`: whether it has
 * the dishes by now, or has refused them.
 */
export async function isPrintedAtStations(
  sent: { tableName: string; lines: readonly CartLine[]; sentAtMs: number },
  isAnswered: () => boolean,
): Promise<boolean> {
  let untilMs = Date.now() + ANSWERED_WITHIN_MS;
  let isCounting = false;
  while (Date.now() < untilMs && (hasInternet() || (await isServerReached()))) {
    const told = heard.filter(
      ({ tableName, atMs }) => tableName === ticketTableName(sent.tableName) && atMs >= sent.sentAtMs,
    );
    if (told.some(({ hasTicket }) => !hasTicket)) return false;
    if (told.reduce((sum, { units }) => sum + units, 0) >= countUnits(sent.lines)) return true;
    if (!isCounting && isAnswered()) {
      isCounting = true;
      untilMs = Date.now() + PATIENCE_MS;
    }
    await pause(LOOK_MS);
  }
  return false;
}
