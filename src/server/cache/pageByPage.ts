import type { InfiniteData } from '@tanstack/react-query';
import { entityId } from '@/utils/ids';
import type { PagedReply } from '@/utils/serverValues';
import { shareById } from '@/utils/shareById';

export type Pages<Row> = InfiniteData<PagedReply<Row>, number>;

/** A new record pushes others to the next page, so a row may come twice. */
function rowsOf<Row>({ pages }: Pages<Row>): Row[] {
  const byId = new Map(pages.flatMap(({ items }) => items.map((row) => [entityId(row), row])));
  return [...byId.values()];
}

/** Options of a query that reads a list page by page, as it is scrolled. Its `data` are the rows of all pages so far. */
export const pageByPage = <Row>() => ({
  select: rowsOf<Row>,
  structuralSharing: shareById,
  initialPageParam: 1,
  getNextPageParam: ({ page, pages }: PagedReply<Row>) => (page < pages ? page + 1 : undefined),
});
