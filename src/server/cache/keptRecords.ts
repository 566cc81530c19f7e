import { appState } from '@/platform/appState';
import { schedule } from '@/platform/schedule';
import { storage } from '@/platform/storage';
import { type AccountStamp, currentAccountStamp, isSameAccount } from '@/server/session/accountStamp';
import { askTwice } from '@/utils/askTwice';
import { parseJson } from '@/utils/parseJson';
import { isRecord, listOf, type UnknownRecord } from '@/utils/serverValues';

/* Lists of the server's records that outlast the app's end, each under its own name. They belong to the user who saw them. */

const PREFIX = 'tavolex-last-known-v1/';

/**
 * Of a text with a part of a list, in letters. The device reads no text back that is longer than 2 MB, and between two parts
 * there is time for a tap.
 */
const PART_LENGTH = 50_000;

interface Head {
  account: AccountStamp | null;
  asOfMs: number;
  /** Where its parts are: two sets take turns, so that the former list stays whole until the new one is. */
  set: 'a' | 'b';
  parts: number;
}

export interface Kept {
  records: UnknownRecord[];
  /** When the server's records were like this. */
  asOfMs: number;
}

const readHead = async (name: string): Promise<Partial<Head>> => {
  const head = parseJson(await storage.getItem(PREFIX + name));
  return isRecord(head) ? head : {};
};

const partKeys = (name: string, { set, parts = 0 }: Partial<Head>): string[] =>
  Array.from({ length: parts }, (_, place) => `${PREFIX}${name}/${set}${place}`);

/** Without the pictures that dishes can carry inside: these are longer than all the rest. */
function textOf(record: object): string {
  const text = JSON.stringify(record);
  if (text.length < PART_LENGTH) return text;
  return JSON.stringify(record, (_, value) =>
    typeof value === 'string' && value.length > 10_000 ? undefined : value,
  );
}

/** Until nobody taps or scrolls. In the background the device gives no such moments, and nobody would notice. */
const rest = async (): Promise<void> => {
  if (appState.current() === 'active') {
    await new Promise<void>((resolve) => schedule.afterInteractions(resolve));
  }
};

let lastTurn = 0;

/** False when something newer is being kept by now, or the user has signed out. Rejects when the device has no room. */
export async function keepRecords(
  name: string,
  records: readonly object[],
  asOfMs: number,
): Promise<boolean> {
  lastTurn += 1;
  const turn = lastTurn;
  const account = currentAccountStamp();
  const before = await readHead(name);
  const head: Head = { account, asOfMs, set: before.set === 'a' ? 'b' : 'a', parts: 0 };
  for (let next = 0; next < records.length; head.parts += 1) {
    await rest();
    if (turn !== lastTurn) return false;
    const texts: string[] = [];
    for (let length = 0; next < records.length && length < PART_LENGTH; next += 1) {
      const text = textOf(records[next]!);
      texts.push(text);
      length += text.length;
    }
    await storage.setItem(`${PREFIX}${name}/${head.set}${head.parts}`, `[${texts.join(',')}]`);
  }
  if (turn !== lastTurn) return false;
  await storage.setItem(PREFIX + name, JSON.stringify(head));
  readings.delete(name);
  await storage.multiRemove(partKeys(name, before));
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
  if (!isSameAccount(head.account, currentAccountStamp())) return null;
  const records: UnknownRecord[] = [];
  for (const key of partKeys(name, head)) {
    records.push(...listOf(parseJson(await storage.getItem(key))).filter(isRecord));
  }
  return { records, asOfMs: Number(head.asOfMs) || 0 };
}

/** Removes all lists, also one that is being kept at this moment. */
export async function forgetRecords(): Promise<void> {
  lastTurn += 1;
  readings.clear();
  await askTwice(async () => {
    const keys = (await storage.getAllKeys()).filter((key) => key.startsWith(PREFIX));
    if (keys.length > 0) await storage.multiRemove(keys);
  });
}
