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
    return shareById(id ? known.get(id) : previous[place], item);
  });
  return shared.length === previous.length && shared.every((item, place) => item === previous[place])
    ? previous
    : shared;
}

/** Dates and the like have no fields to compare. */
const isPlain = (value: unknown): value is Record<string, unknown> =>
  isRecord(value) && Object.getPrototypeOf(value) === Object.prototype;
