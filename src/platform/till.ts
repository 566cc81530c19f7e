import { storage } from '@/platform/storage';
import { devWarn } from '@/platform/telemetry';
import { succeeds } from '@/utils/succeeds';
import { withTimeout } from '@/utils/withTimeout';

/*
 * The cart, the held orders and the sales are stored only through this file. What changes in one step, with no `await` in
 * between, is written in one piece. So wherever the app is ended, each line is found once: in the cart, in a held order or
 * in a sale.
 */

export interface TillPart {
  /** All keys of this part begin with it. */
  prefix: string;
  /** Takes over what the device had stored. What has changed since the start is newer and stays. */
  restore(texts: ReadonlyMap<string, string>): void;
}

/** A removed text is first overwritten with this, together with all other changes. Its key is deleted afterwards. */
const REMOVED = 'null';

/**
 * What has changed since the last write. Each text is made only when it is written, so that all of them show the same
 * moment.
 */
const unsaved = new Map<string, () => string>();
/** Parts that don't know yet what the device has stored: until then they write nothing over it. */
const unread: TillPart[] = [];
const removed = new Set<string>();

const NEXT_TRY_AFTER_MS = 5_000;
let nextTry: ReturnType<typeof setTimeout> | undefined;

let lastWrite: Promise<void> = Promise.resolve();
/** The next write, while it hasn't begun: it includes everything that changes until then. */
let nextWrite: Promise<void> | null = null;

async function readStored(): Promise<void> {
  while (unread.length > 0) {
    const parts = [...unread];
    const keys = (await storage.getAllKeys()).filter((key) =>
      parts.some(({ prefix }) => key.startsWith(prefix)),
    );
    const texts = await Promise.all(keys.map((key) => storage.getItem(key)));
    const stored = keys.flatMap((key, i): [string, string][] => {
      const text = texts[i];
      if (text === REMOVED) removed.add(key);
      return text && text !== REMOVED ? [[key, text]] : [];
    });
    unread.splice(0, parts.length);
    for (const { prefix, restore } of parts) {
      try {
        restore(new Map(stored.filter(([key]) => key.startsWith(prefix))));
      } catch (error) {
        devWarn(`Could not use what the device keeps under ${prefix}`, error);
      }
    }
  }
}

async function write(): Promise<void> {
  clearTimeout(nextTry);
  await readStored();
  const changes = [...unsaved];
  if (changes.length === 0) return;
  const texts = changes.map(([key, textOf]): [string, string] => [key, textOf()]);
  unsaved.clear();
  try {
    await storage.multiSet(texts);
  } catch (error) {
    for (const [key, textOf] of changes) if (!unsaved.has(key)) unsaved.set(key, textOf);
    throw error;
  }
  for (const [key, text] of texts) {
    if (text === REMOVED) removed.add(key);
    else removed.delete(key);
  }
}

async function deleteRemoved(): Promise<void> {
  if (removed.size === 0) return;
  const keys = [...removed];
  removed.clear();
  // If deleting fails, the keys stay with the text "null", which counts as removed.
  await storage.multiRemove(keys).catch(() => undefined);
}

function tryAgainLater(error: unknown): void {
  devWarn('The till was not stored', error);
  clearTimeout(nextTry);
  nextTry = setTimeout(() => void saveTill().catch(() => undefined), NEXT_TRY_AFTER_MS);
}

/** Resolves when the device holds everything that has changed so far. Rejects when it fails to, and goes on trying. */
export function saveTill(): Promise<void> {
  if (!nextWrite) {
    nextWrite = lastWrite.then(() => {
      nextWrite = null;
      return write();
    });
    lastWrite = nextWrite.catch(tryAgainLater).then(deleteRemoved);
  }
  return nextWrite;
}

const LONGEST_WRITE_MS = 2_000;

/** Whether the device holds everything that has changed so far. A write that fails is tried once more, and not for long. */
export const isTillStored = (): Promise<boolean> =>
  succeeds(
    withTimeout(saveTill().catch(saveTill), LONGEST_WRITE_MS, () => new Error('The device took too long')),
  );

/** Call it when the text under a key has changed. */
export function putInTill(key: string, textOf: () => string): void {
  unsaved.set(key, textOf);
  void saveTill().catch(() => undefined);
}

export const removeFromTill = (key: string): void => putInTill(key, () => REMOVED);

/** Call it when the part's module is loaded. */
export function openTill(part: TillPart): void {
  unread.push(part);
  void saveTill().catch(() => undefined);
}
