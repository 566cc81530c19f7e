import { storage } from '@/platform/storage';
import { askTwice } from '@/utils/askTwice';
import { parseJson } from '@/utils/parseJson';
import { isRecord, listOf } from '@/utils/serverValues';

/** The device store writes a value above 2 MB but cannot read it back: better refuse the change than lose the list. */
const MAX_BYTES = 1_500_000;

interface StoredListOptions<T> {
  key: string;
  /** Reads what was stored, parsed as JSON; null when there is nothing. Another layout can be taken over here. */
  read?: (stored: unknown) => readonly T[] | Promise<readonly T[]>;
  /** What stands around the list in its JSON text; by default the text is a plain array. */
  envelope?: readonly [before: string, after: string];
  /**
   * Tells the entries that this version can use. The others are kept under a key of their own, and come back with a version
   * that knows them: a version that was withdrawn may have left some. A text that is no JSON is kept there too.
   */
  isEntry?: (entry: unknown) => boolean;
  /** A stored text that is no JSON counts as none. By default it makes every call reject. */
  ignoresBrokenText?: boolean;
}

export interface StoredList<T> {
  /** The newest list. Rejects when the device cannot give it, or the stored text is no JSON. */
  load(): Promise<readonly T[]>;
  /**
   * Replaces the list by what `change` makes of the newest one; nothing is written when it returns the same list.
   * Changes run one after another. When the device fails to store the result, the list stays as it was and the call
   * rejects.
   */
  update(change: (items: readonly T[]) => readonly T[]): Promise<readonly T[]>;
}

const textUnder = (key: string) => askTwice(() => storage.getItem(key));

/**
 * A list kept as JSON under a device key. Treat its entries as unchangeable and replace them: find them by id, never by
 * a position computed before a wait.
 *
 * The list is held in memory. Each entry's JSON text is remembered too, so that a change costs the entry that changed and
 * not the whole list.
 */
export function storedList<T extends object>(options: StoredListOptions<T>): StoredList<T> {
  const { key, read = listOf<T>, envelope: [before, after] = ['', ''] } = options;
  const texts = new WeakMap<T, string>();
  let items: readonly T[] | null = null;
  let storedText: string | null = null;
  const othersKey = `${key}/other-versions`;
  /** Entries of other versions that have to be stored with the next change; null while there is nothing new. */
  let others: string | null = null;
  let chain: Promise<unknown> = Promise.resolve();

  const textOf = (item: T) => {
    const text = texts.get(item) ?? JSON.stringify(item);
    texts.set(item, text);
    return text;
  };

  function parse(text: string | null): unknown {
    try {
      return JSON.parse(text || 'null');
    } catch (error) {
      if (options.isEntry) return [text];
      if (options.ignoresBrokenText) return null;
      throw error;
    }
  }

  /** The stored list as `read` gets it, with the entries that this version can use. */
  async function withoutOthers(stored: unknown, isEntry: (entry: unknown) => boolean): Promise<unknown> {
    const entries = listOf(isRecord(stored) ? stored.items : stored);
    const kept = await textUnder(othersKey);
    const all = new Map([...listOf(parseJson(kept)), ...entries].map((one) => [JSON.stringify(one), one]));
    const odd = [...all].filter(([, entry]) => !isEntry(entry));
    const text = `[${odd.map(([entry]) => entry).join(',')}]`;
    others = text === (kept ?? '[]') ? null : text;
    if (!others && entries.every(isEntry)) return stored;
    const known = [...all.values()].filter(isEntry);
    return before ? { items: known } : known;
  }

  async function readStored(): Promise<readonly T[]> {
    const text = await textUnder(key);
    if (!items || text !== storedText) {
      const parsed = parse(text);
      items = await read(options.isEntry ? await withoutOthers(parsed, options.isEntry) : parsed);
      storedText = text;
    }
    return items;
  }

  async function change(make: (items: readonly T[]) => readonly T[]): Promise<readonly T[]> {
    // In a browser another tab may have changed the list.
    const old = await readStored();
    const next = make(old);
    if (next !== old) {
      const text = `${before}[${next.map(textOf).join(',')}]${after}`;
      if (isTooLong(text)) throw new Error(`The list "${key}" has become too long to store`);
      if (others === null) await storage.setItem(key, text);
      else {
        await storage.multiSet([
          [key, text],
          [othersKey, others],
        ]);
      }
      others = null;
      items = next;
      storedText = text;
    }
    return next;
  }

  function inTurn<R>(work: () => Promise<R>): Promise<R> {
    const result = chain.then(work);
    // The next change runs even if this one fails; the caller of this one hears of the failure.
    chain = result.catch(() => undefined);
    return result;
  }

  return {
    load: () => inTurn(async () => items ?? readStored()),
    update: (make) => inTurn(() => change(make)),
  };
}

/** A character takes three bytes at most, so only long texts need to be counted. */
function isTooLong(text: string): boolean {
  return text.length * 3 > MAX_BYTES && new TextEncoder().encode(text).length > MAX_BYTES;
}
