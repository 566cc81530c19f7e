import { orderAPI } from '@/domain/orders/api';
import { PAGE_SIZE, readPages } from '@/domain/orders/pages';
import { entityId } from '@/utils/ids';
import { isRecord } from '@/utils/serverValues';
import { isOnBoard } from './board';
import type { KitchenOrderCard } from './types';

const MOST_ORDERS = 100;
const OPEN = 'pending,assigned,confirmed,preparing';

/** The newest orders, cooked or not, and every one that is open, however many are newer. */
export async function fetchKitchenList(): Promise<KitchenOrderCard[]> {
  const [newest, open] = await Promise.all([fetchRows({ limit: MOST_ORDERS }), fetchOpenOrders()]);
  const known = new Set(newest.map(entityId));
  return [...newest, ...open.filter((card) => !known.has(entityId(card)))];
}

async function fetchOpenOrders(): Promise<KitchenOrderCard[]> {
  const orders: KitchenOrderCard[] = [];
  const fetchPage = (page: number) => fetchRows({ status: OPEN, limit: PAGE_SIZE, page });
  await readPages(fetchPage, (rows) => {
    orders.push(...rows);
    // An older server gives all orders, whatever their status.
    return rows.some(isOnBoard);
  });
  return orders;
}

async function fetchRows(params: Record<string, unknown>): Promise<KitchenOrderCard[]> {
  const { data } = await orderAPI.getOrdersList({
    view: 'kitchen',
    includeItems: '1',
    hoursAgo: 24,
    cacheBust: Date.now(),
    ...params,
  });
  // No list at all, but for instance the sign-in page of a guest network. An empty board would say that there is nothing to
  // cook.
  if (!isRecord(data) || !Array.isArray(data.data)) throw new Error('No list of orders');
  return data.data.filter(isRecord);
}
