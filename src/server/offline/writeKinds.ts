import type { QueryKey } from '@tanstack/react-query';
import { parseRequestBody } from '@/server/http/requestIds';
import { membersOf, type UnknownRecord } from '@/utils/serverValues';
import type { OfflineMutation } from './mutationTypes';

/* What the app's changes mean. Each subject lists its own in `writeKinds.ts`; the address of a request tells its kind. */

/** What stands in the address: `id`, as a rule. */
type Params = Record<string, string>;

/** A change that the server may not have yet. */
export interface MeantChange extends OfflineMutation {
  params: Params;
  /** What is sent. */
  body: UnknownRecord;
}

export interface WriteKind {
  /** "PUT /vendors/:id" */
  route: string;
  /** Under this key the cache holds the answers that it changes. Without it, nothing is shown before the server has it. */
  shownIn?: QueryKey;
  /** Makes of a record of the server what screens have. Without it, they have the record itself. */
  read?: (record: UnknownRecord, params: Params) => object;
  /** What the body sets, as screens have it, where it has other names there. */
  members?: (body: UnknownRecord) => object;
  /**
   * Lays the change over an answer, where setting members or taking a deleted record out isn't all: see `changeRecord`. What
   * it leaves as it is must stay the same object.
   */
  show?: (answer: unknown, change: MeantChange) => unknown;
  /** Reads anew what the change touches. Without it, that is what `shownIn` says. */
  refresh?: () => void;
  /**
   * True where the server changes no more than what is shown: then nothing is read anew, unless the change had to wait or
   * was refused.
   */
  isWhole?: (body: UnknownRecord) => boolean;
  /**
   * For changes that only make sense on the same day. 500 ml of waste that today's stock didn't allow would otherwise come
   * out of tomorrow's delivery. Staff may send it again, the app doesn't.
   */
  isOfItsDay?: boolean;
  /** What was typed, for whoever finds it refused. Without it, that is all values of the body. */
  words?: (change: MeantChange) => string;
  /** Where the record is found, if not at its own address: in a list ("/menu?limit=10000") or alone. */
  foundIn?: string;
}

/** Of these records inside another one the server changes only the members that are sent. */
export const isMerged = (name: string): boolean =>
  ['settings', 'onlineOrdering', 'businessHours'].includes(name);

interface KnownKind extends WriteKind {
  method: string;
  path: RegExp;
  names: readonly string[];
}

const kinds: KnownKind[] = [];

/** Call it where the module loads, and import that module in `connectParts`. */
export function defineWrites(...defined: readonly WriteKind[]): void {
  for (const kind of defined) {
    const [method = '', path = ''] = kind.route.split(' ');
    const names = [...path.matchAll(/:(\w+)/g)].map(([, name]) => name!);
    kinds.push({
      ...kind,
      method,
      names,
      path: new RegExp(`^${path.replace(/:\w+/g, '([^/?]+)')}(?=\\?|$)`),
    });
  }
}

type Request = Pick<OfflineMutation, 'url' | 'method'>;

export const kindOf = ({ url, method }: Request): KnownKind | undefined =>
  kinds.find((kind) => kind.method === method.toUpperCase() && kind.path.test(url));

export function meantBy(write: OfflineMutation): MeantChange {
  const { path, names = [] } = kindOf(write) ?? {};
  const [, ...values] = path?.exec(write.url) ?? [];
  const params = Object.fromEntries(
    names.map((name, place) => [name, decodeURIComponent(values[place] ?? '')]),
  );
  return { ...write, params, body: parseRequestBody(write.data) ?? {} };
}

/** What a write sets, as screens have it. */
export function valuesOf(write: OfflineMutation): UnknownRecord {
  const { body, params } = meantBy(write);
  const { read, members } = kindOf(write) ?? {};
  if (members) return membersOf(members(body));
  if (!read) return body;
  const shown = membersOf(read(body, params));
  return Object.fromEntries(
    Object.keys(body).flatMap((name) => (name in shown ? [[name, shown[name]]] : [])),
  );
}
