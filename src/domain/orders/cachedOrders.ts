import type { QueryKey } from '@tanstack/react-query';
import { changeCachedData, patchRows } from '@/server/cache/cachedRows';
import { entityId } from '@/utils/ids';
import { isRecord } from '@/utils/serverValues';
import { shareById } from '@/utils/shareById';
import { filterOfOnlineList, ONLINE_LISTS } from './keys';
import { tableIdFromOrderRow } from './rules/channels';
import { createdByLooksUnassigned, isPreOrder } from './rules/fields';
import { isInOnlineOrdersList } from './rules/onlineOrders';
import { SOURCE_TABS } from './rules/tabs';
import type { OrdersTabBundle, PosOrder } from './types';

/** What the cache holds for the orders tab. */
export interface OrdersTabData {
  bundle: OrdersTabBundle;
  /** The orders of all its categories, each once. */
  allOrders: PosOrder[];
}

/** What the cache holds for a list of guests' own orders. */
interface OnlineOrdersPage {
  rows: PosOrder[];
  total?: number;
}

export const isOrdersTabData = (data: unknown): data is OrdersTabData =>
  isRecord(data) && Array.isArray(data.allOrders) && isRecord(data.bundle);

const isOnlineOrdersPage = (data: unknown): data is OnlineOrdersPage =>
  isRecord(data) && Array.isArray(data.rows);

/** Whether an order belongs into a list. */
type Takes = (order: PosOrder) => boolean;
type ListChange = (rows: PosOrder[], takes: Takes) => PosOrder[];

/** Walks through every cached list of orders, whatever it is wrapped in. Nothing else writes to cached orders. */
function changeOrderLists(change: ListChange): void {
  changeCachedData(['orders'], (data, key) => {
    if (isOrdersTabData(data)) return changeTab(data, change);
    return Array.isArray(data) ? change(data, takesOfList(key)) : data;
  });
  changeCachedData(ONLINE_LISTS, (data, key) =>
    isOnlineOrdersPage(data) ? changePage(data, key, change) : data,
  );
}

/** Which new orders are put into a plain list, by its key. A list with filters gets new orders from the server only. */
function takesOfList([, list, tableId]: QueryKey): Takes {
  if (list === 'table') return (order) => tableIdFromOrderRow(order) === String(tableId);
  if (list === 'preorders') return isPreOrder;
  if (list === 'guest-qr') return createdByLooksUnassigned;
  return () => isRecord(list) && Object.keys(list).length === 0;
}

function changeTab(data: OrdersTabData, change: ListChange): OrdersTabData {
  const allOrders = change(data.allOrders, () => true);
  if (allOrders === data.allOrders) return data;
  const categories = { ...data.bundle.categories };
  const counts = { ...data.bundle.counts };
  for (const [tab, isInTab] of SOURCE_TABS) {
    const { data: before, count } = categories[tab];
    const rows = change(before, isInTab);
    if (rows === before) continue;
    const added = rows.length - before.length;
    categories[tab] = { data: rows, count: count + added };
    counts[tab] += added;
    counts.total += added;
  }
  return { allOrders, bundle: { ...data.bundle, categories, counts } };
}

/** Adds orders that are older than those of the list. The server's counts have them already. */
export function withOlderOrders(data: OrdersTabData, orders: readonly PosOrder[]): OrdersTabData {
  const known = new Set(data.allOrders.map(entityId));
  const older = orders.filter((order) => !known.has(entityId(order)));
  if (older.length === 0) return data;
  const categories = { ...data.bundle.categories };
  for (const [tab, isInTab] of SOURCE_TABS) {
    const { data: rows, count } = categories[tab];
    categories[tab] = { data: [...rows, ...older.filter(isInTab)], count };
  }
  return { allOrders: [...data.allOrders, ...older], bundle: { ...data.bundle, categories } };
}

export const addOlderOrders = (orders: readonly PosOrder[]): void =>
  changeCachedData(['orders', 'tab'], (data) =>
    isOrdersTabData(data) ? withOlderOrders(data, orders) : data,
  );

function changePage(page: OnlineOrdersPage, key: QueryKey, change: ListChange): OnlineOrdersPage {
  const filter = filterOfOnlineList(key);
  const rows = change(page.rows, (order) => isInOnlineOrdersList(order, filter));
  if (rows === page.rows) return page;
  const total = (page.total ?? page.rows.length) + rows.length - page.rows.length;
  return { ...page, rows, total };
}

/** Changes orders wherever they are cached, and returns the undo. `change` gives back the same order to leave it. */
export function patchCachedOrders(change: (order: PosOrder) => PosOrder): () => void {
  return patchRows<PosOrder>((changeRows) => changeOrderLists(changeRows), change);
}

export function patchCachedOrder(orderId: string, change: (order: PosOrder) => PosOrder): () => void {
  if (!orderId) return () => undefined;
  return patchCachedOrders((order) => (entityId(order) === orderId ? change(order) : order));
}

/**
 * Shows orders in every cached list that they belong to: a new one at the head, a known one in its place, unless the list
 * already has a newer copy.
 */
export function putCachedOrders(orders: readonly PosOrder[]): void {
  changeOrderLists((rows, takes) => orders.reduce((list, order) => putInto(list, order, takes), rows));
}

export const putCachedOrder = (order: PosOrder): void => putCachedOrders([order]);

function putInto(rows: PosOrder[], order: PosOrder, takes: Takes): PosOrder[] {
  const id = entityId(order);
  if (!id) return rows;
  const known = rows.find((row) => entityId(row) === id);
  if (!known) return takes(order) ? [order, ...rows] : rows;
  const next = isOlderCopy(order, known) ? known : shareById(known, order);
  return next === known ? rows : rows.map((row) => (row === known ? next : row));
}

/** The server changes `updatedAt`, a UTC time as ISO text, with every change. Without it no copy is known to be older. */
export function isOlderCopy({ updatedAt }: PosOrder, other: PosOrder): boolean {
  return !!updatedAt && !!other.updatedAt && updatedAt < other.updatedAt;
}
