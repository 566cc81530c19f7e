import { type Static, Type } from '@sinclair/typebox';
import { Reply } from './route';

/** A text with something in it. */
export const FilledText = Type.String({ pattern: '\\S' });

/** One of a few texts. */
export const OneOf = <T extends string>(...values: T[]) =>
  Type.Unsafe<T>(Type.Union(values.map((value) => Type.Literal(value))));

const Count = Type.Integer({ minimum: 1, maximum: 1_000_000 });
export const Paging = Type.Object({ page: Type.Optional(Count), limit: Type.Optional(Count) });

/** One page of a list, with `pagination` beside it. */
export function pageReply<T>(records: T[], query: Static<typeof Paging>, defaultLimit: number): Reply {
  const { page = 1, limit = defaultLimit } = query;
  return new Reply({
    data: records.slice((page - 1) * limit, page * limit),
    pagination: { page, pages: Math.max(1, Math.ceil(records.length / limit)), total: records.length },
  });
}
