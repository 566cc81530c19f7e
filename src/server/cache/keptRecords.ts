import { appState } from '@/platform/appState';
import { schedule } from '@/platform/schedule';
import { storage } from '@/platform/storage';
import { type AccountStamp, currentAccountStamp, isSameAccount } from '@/server/session/accountStamp';
import { askTwice } from '@/utils/askTwice';
import { entityId } from '@/utils/ids';
import { parseJson } from '@/utils/parseJson';
import { isRecord, listOf, type UnknownRecord } from '@/utils/serverValues';

/*
 * Lists of the server's records that outlast the app's end. They belong to the user who saw them. Each record lies under a
 * key of its own, so that only those are written that have changed, and no text is too long for the device to read it back.
 */

const PREFIX = 'tavolex-last-known-v1/';

/** Records that are written together. Between two lots there is time for a tap. */
const LOT = 10;
const LONGEST_TEXT = 100_000;

/** Lies under the name of the list. */
interface Head {
  account: AccountStamp | null;
  /** When the server's records were like this. */
  asOfMs: number;
  ids: string[];
}

interface Kept {
  records: UnknownRecord[];
  asOfMs: number;
}

const keyOf = (name: string, id: string): string => `${PREFIX}${name}/${id}`;

async function readHead(name: string): Promise<Head | null> {
  const head = parseJson(await storage.getItem(PREFIX + name));
  return isRecord(head) && Array.isArray(head.ids) ? (head as unknown as Head) : null;
}

/** Without the pictures that dishes can carry inside: these are longer than all the rest. */
function jsonOf(record: object): string {
  const text = JSON.stringify(record);
  if (text.length < LONGEST_TEXT) return text;
  return JSON.stringify(record, (_, value) =>
    typeof value === 'string' && value.length > 10_000 ? undefined : value,
  );
}

/** Until nobody taps or scrolls. In the background the device gives no such moments, and nobody would notice. */
export const whenIdle = async (): Promise<void> => {
  if (appState.current() === 'active') {
    await new Promise<void>((resolve) => schedule.afterInteractions(resolve));
  }
};

/** What has been written since the start. */
const written = new Map<string, object>();
let lastTurn = 0;

/**
 * False when something newer is being kept by now, or the user has signed out. Rejects when the device has no room. Whenever
 * the app ends meanwhile, the device has the former list, with some of its records as they are now.
 */
export async function keepRecords(
  name: string,
  records: readonly object[],
  asOfMs: number,
): Promise<boolean> {
  lastTurn += 1;
  const turn = lastTurn;
  const account = currentAccountStamp();
  const byKey = new Map(records.map((record) => [keyOf(name, entityId(record)), record]));
  const changed = [...byKey].filter(([key, record]) => written.get(key) !== record);
  for (let next = 0; next < changed.length; next += LOT) {
    await whenIdle();
    if (turn !== lastTurn) return false;
    const lot = changed.slice(next, next + LOT);
    for (const [key] of lot) written.delete(key);
    await storage.multiSet(lot.map(([key, record]) => [key, jsonOf(record)]));
    if (turn !== lastTurn) return false;
    for (const [key, record] of lot) written.set(key, record);
  }
  const before = await readHead(name);
  if (turn !== lastTurn) return false;
  const head: Head = { account, asOfMs, ids: records.map(entityId) };
  await storage.setItem(PREFIX + name, JSON.stringify(head));
  readings.delete(name);
  const gone = listOf<string>(before?.ids)
    .map((id) => keyOf(name, id))
    .filter((key) => !byKey.has(key));
  for (const key of gone) written.delete(key);
  if (gone.length > 0) await storage.multiRemove(gone);
  return true;
}

/** Several screens ask for the same list, each with a view of its own. */
const readings = new Map<string, Promise<Kept | null>>();

/** Null when the signed-in user has none. */
export function readRecords(name: string): Promise<Kept | null> {
  const reading = readings.get(name) ?? askTwice(() => read(name));
  readings.set(name, reading);
  reading.catch(() => readings.delete(name));
  return reading;
}

async function read(name: string): Promise<Kept | null> {
  const head = await readHead(name);
  if (!head || !isSameAccount(head.account, currentAccountStamp())) return null;
  const texts = await Promise.all(head.ids.map((id) => storage.getItem(keyOf(name, id))));
  return { records: texts.map(parseJson).filter(isRecord), asOfMs: Number(head.asOfMs) || 0 };
}

/** Removes all lists, also one that is being kept at this moment. */
export async function forgetRecords(): Promise<void> {
  lastTurn += 1;
  written.clear();
  readings.clear();
  await askTwice(async () => {
    const keys = (await storage.getAllKeys()).filter((key) => key.startsWith(PREFIX));
    if (keys.length > 0) await storage.multiRemove(keys);
  });
}
