import { entityId } from './ids';
import { isRecord } from './serverValues';

/**
 * Gives `next`, with every part that equals a part of `previous` replaced by the very object of before, so that screens
 * redraw only what has changed. Records in a list are found by their id: a new one on top moves all others by a place,
 * and compared place by place they would all look new.
 */
export function shareById<T>(previous: unknown, next: T): T {
  if (previous === next) return next;
  if (Array.isArray(previous) && Array.isArray(next)) return shareList(previous, next) as T;
  if (!isPlain(previous) || !isPlain(next)) return next;

  const names = Object.keys(next);
  const shared: Record<string, unknown> = {};
  let isSame = names.length === Object.keys(previous).length;
  for (const name of names) {
    shared[name] = shareById(previous[name], next[name]);
    isSame &&= shared[name] === previous[name] && name in previous;
  }
  return (isSame ? previous : shared) as T;
}

function shareList(previous: unknown[], next: unknown[]): unknown[] {
  const known = new Map(previous.map((item) => [entityId(item), item]));
  const shared = next.map((item, place) => {
    const id = entityId(item);
    const before = id ? known.get(id) : previous[place];
    // Nearly all records are as they were, and comparing them takes a quarter of the time of copying them.
    return isEqual(before, item) ? before : shareById(before, item);
  });
  return shared.length === previous.length && shared.every((item, place) => item === previous[place])
    ? previous
    : shared;
}

/** Written with plain loops, for it goes through each value of some megabytes. */
function isEqual(one: unknown, other: unknown): boolean {
  if (one === other) return true;
  if (Array.isArray(one)) {
    if (!Array.isArray(other) || one.length !== other.length) return false;
    for (let place = 0; place < one.length; place += 1) {
      if (!isEqual(one[place], other[place])) return false;
    }
    return true;
  }
  if (!isPlain(one) || !isPlain(other)) return false;
  let more = 0;
  for (const name in one) {
    if (!(name in other) || !isEqual(one[name], other[name])) return false;
    more += 1;
  }
  for (const _name in other) more -= 1;
  return more === 0;
}

/** Dates and the like have no fields to compare. */
const isPlain = (value: unknown): value is Record<string, unknown> =>
  isRecord(value) && Object.getPrototypeOf(value) === Object.prototype;
