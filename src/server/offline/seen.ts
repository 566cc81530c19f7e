import { isRecord, type UnknownRecord } from '@/utils/serverValues';
import type { OfflineMutation, Seen } from './mutationTypes';
import { isSameRecord } from './overtaken';
import { valuesOf } from './writeKinds';

/* A typed value that is sent late replaces only a value that its user had seen. */

/** Members that nobody has set come as "", null or not at all. */
const comparable = (value: unknown): string => JSON.stringify(value ?? '');

const isIn = (values: readonly unknown[], value: unknown): boolean =>
  values.some((one) => comparable(one) === comparable(value));

/**
 * `found`: the record as the form found it. Nothing is noted for switches, and settings are switches: they have only two
 * positions, so no unseen value can get lost.
 */
export function seenIn(found: object, write: OfflineMutation): Seen {
  const typed = Object.entries(valuesOf(write)).filter(
    ([, value]) => typeof value !== 'boolean' && !isRecord(value),
  );
  return Object.fromEntries(typed.map(([name]) => [name, [(found as UnknownRecord)[name]]]));
}

/**
 * Values typed on this device before count as seen too, while it isn't known whether they have arrived: the screen showed
 * them.
 */
export function withTyped<Write extends OfflineMutation>(
  write: Write,
  earlier: readonly OfflineMutation[],
): Write {
  if (!write.seen) return write;
  const before = earlier.filter(
    (one) =>
      one.url === write.url &&
      isSameRecord(one, write) &&
      one.enqueuedAt < write.enqueuedAt &&
      // A write that was given back doesn't count: whoever typed anew saw the other value.
      !('now' in one),
  );
  const seen = Object.entries(write.seen).map(([name, values]): [string, unknown[]] => {
    const all = [...values];
    for (const one of before) {
      const typed = valuesOf(one);
      if (!(name in typed)) continue;
      for (const value of [typed[name], ...(one.seen?.[name] ?? [])]) if (!isIn(all, value)) all.push(value);
    }
    return [name, all];
  });
  return { ...write, seen: Object.fromEntries(seen) };
}

/** What stands in the record where a write would replace something that its user never saw; null where it may go. */
export function unseenIn(record: UnknownRecord, write: OfflineMutation): UnknownRecord | null {
  const typed = valuesOf(write);
  const others = Object.entries(write.seen ?? {}).filter(
    ([name, values]) => name in typed && !isIn([...values, typed[name]], record[name]),
  );
  return others.length > 0 ? Object.fromEntries(others.map(([name]) => [name, record[name]])) : null;
}
