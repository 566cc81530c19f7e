import { entityId } from '@/utils/ids';
import type { PosOrder } from './types';

/** The most orders that the server gives at once. */
export const PAGE_SIZE = 200;

/**
 * Reads page after page to the end, or until `onPage` wants no more. `onPage` gets what no page before had: orders that
 * come meanwhile move others to the next one, and a server that knows no pages gives the first one again.
 */
export async function readPages<Order extends PosOrder>(
  fetchPage: (page: number) => Promise<Order[]>,
  onPage: (orders: Order[]) => boolean,
  firstPage = 1,
): Promise<void> {
  const known = new Set<string>();
  for (let page = firstPage; ; page += 1) {
    const orders = await fetchPage(page);
    const found = orders.filter((order) => !known.has(entityId(order)));
    for (const order of found) known.add(entityId(order));
    const wantsMore = onPage(found);
    if (!wantsMore || orders.length < PAGE_SIZE || found.length === 0) return;
  }
}
