import { storage } from '@/platform/storage';

/** The device store writes a value above 2 MB but cannot read it back: better refuse the change than lose the list. */
const LONGEST_TEXT = 1_500_000;

export interface StoredListOptions<T> {
  key: string;
  /** Reads what was stored, parsed as JSON; null when there is nothing. Another layout can be taken over here. */
  read?: (stored: unknown) => readonly T[] | Promise<readonly T[]>;
  /** What stands around the list in its JSON text; by default the text is a plain array. */
  envelope?: readonly [before: string, after: string];
}

export interface StoredList<T> {
  /** The newest list. Rejects when the device cannot give it or the stored text is no JSON. */
  load(): Promise<readonly T[]>;
  /**
   * Replaces the list by what `change` makes of the newest one; nothing is written when it returns the same list.
   * Changes run one after another. When the device fails to store the result, the list stays as it was and the call
   * rejects.
   */
  update(change: (items: readonly T[]) => readonly T[]): Promise<readonly T[]>;
}

/**
 * A list kept as JSON under a device key. Treat its entries as unchangeable and replace them: find them by id, never by
 * a position computed before a wait.
 *
 * The list is read from the device once and then held in memory. Each entry's JSON text is remembered too, so that a
 * change costs the entry that changed and not the whole list.
 */
export function storedList<T extends object>(options: StoredListOptions<T>): StoredList<T> {
  const { key, read = asList<T>, envelope: [before, after] = ['', ''] } = options;
  const texts = new WeakMap<T, string>();
  let items: readonly T[] | null = null;
  let chain: Promise<unknown> = Promise.resolve();

  const textOf = (item: T) => {
    const text = texts.get(item) ?? JSON.stringify(item);
    texts.set(item, text);
    return text;
  };

  async function newest(): Promise<readonly T[]> {
    if (!items) {
      const text = await storage.getItem(key);
      items = await read(text ? JSON.parse(text) : null);
    }
    return items;
  }

  async function change(make: (items: readonly T[]) => readonly T[]): Promise<readonly T[]> {
    const old = await newest();
    const next = make(old);
    if (next !== old) {
      const text = `${before}[${next.map(textOf).join(',')}]${after}`;
      if (text.length > LONGEST_TEXT) throw new Error(`The list "${key}" has become too long to store`);
      await storage.setItem(key, text);
      items = next;
    }
    return next;
  }

  function inTurn<R>(work: () => Promise<R>): Promise<R> {
    const result = chain.then(work);
    // The next turn comes whatever became of this one; the caller hears of the failure.
    chain = result.catch(() => undefined);
    return result;
  }

  return { load: () => inTurn(newest), update: (make) => inTurn(() => change(make)) };
}

function asList<T>(stored: unknown): T[] {
  return Array.isArray(stored) ? stored : [];
}
