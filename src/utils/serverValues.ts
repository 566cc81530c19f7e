/* Readers for what the server sends: the same value comes in several shapes, depending on the route. */

export type UnknownRecord = Record<string, unknown>;

export interface PagedReply<T> {
  items: T[];
  page: number;
  pages: number;
  total: number;
}

/** An object that is neither null nor an array. */
export function isRecord(value: unknown): value is UnknownRecord {
  return typeof value === 'object' && value !== null && !Array.isArray(value);
}

/** The members of a record; none for anything else. */
export const membersOf = (value: unknown): UnknownRecord => (isRecord(value) ? value : {});

/** The elements of a list; none for anything else. */
export const listOf = <Item = unknown>(value: unknown): Item[] => (Array.isArray(value) ? value : []);

/** Trimmed text, or '' for anything that is not a text. */
export function readText(value: unknown): string {
  return typeof value === 'string' ? value.trim() : '';
}

/** Trimmed text of whatever was sent; '' for nothing. */
export const textOf = (value: unknown): string => String(value ?? '').trim();

/** The texts in a list, without the empty ones. */
export const textsIn = (list: unknown): string[] => listOf(list).map(textOf).filter(Boolean);

/** A flag sent as true/false, 1/0 or "true"/"false"; undefined when it is none of these. */
export function readFlag(value: unknown): boolean | undefined {
  if (typeof value === 'boolean') return value;
  if (value === 1 || value === 0) return value === 1;
  if (typeof value !== 'string') return undefined;
  const text = value.toLowerCase();
  return text === 'true' ? true : text === 'false' ? false : undefined;
}

/** A number sent as number, numeric text or decimal object; 0 when there is none. */
export function formatDecimal(value: unknown): number {
  if (typeof value === 'number') return Number.isNaN(value) ? 0 : value;
  if (typeof value === 'string') return Number(value) || 0;
  if (typeof value !== 'object' || value === null) return 0;
  return Number('$numberDecimal' in value ? value.$numberDecimal : String(value)) || 0;
}

/** What a reply body is about: its `data` when it has one, else the body itself. */
export function unwrapData<T = unknown>(body: unknown): T {
  return (isRecord(body) && body.data != null ? body.data : body) as T;
}

function findList<T>(body: unknown): T[] | null {
  if (Array.isArray(body)) return body;
  if (!isRecord(body)) return null;
  if (Array.isArray(body.data)) return body.data;
  if (Array.isArray(body.items)) return body.items;
  const inner = isRecord(body.data) ? (body.data.data ?? body.data.items) : null;
  return Array.isArray(inner) ? inner : null;
}

/** The list inside a reply body, whatever it is wrapped in; empty when there is none. */
export const unwrapList = <T = unknown>(body: unknown): T[] => findList<T>(body) ?? [];

/** The same where an empty list says something: without a list the load has failed. */
export function expectList<T = unknown>(body: unknown): T[] {
  const list = findList<T>(body);
  if (!list) throw new Error('The reply has no list');
  return list;
}

/** The one record inside a reply body; null when the reply is no object. */
export function unwrapOne<T = UnknownRecord>(body: unknown): T | null {
  if (typeof body !== 'object' || body === null) return null;
  const data = (body as UnknownRecord).data;
  return (isRecord(data) ? (data.data ?? data) : body) as T;
}

/** One page of a list; `page` is the page that was asked for. */
export function unwrapPaginated<T = unknown>(body: unknown, page = 1): PagedReply<T> {
  const items = unwrapList<T>(body);
  const reply = membersOf(body);
  const pagination = membersOf(reply.pagination ?? membersOf(reply.data).pagination);
  return {
    items,
    page: Number(pagination.page ?? page),
    pages: Number(pagination.pages ?? 1),
    total: Number(pagination.total ?? items.length),
  };
}
