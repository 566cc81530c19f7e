import type { AxiosResponse } from 'axios';
import { apiClient, getHttpStatus, getServerMessage } from '@/server/http';
import { isRecord } from '@/utils/serverValues';
import { orderAPI } from './api';
import type { OrdersTabData } from './cachedOrders';
import { PAGE_SIZE } from './pages';
import { readOrderList } from './replies';
import { buildOrdersTabBundleFromList, mergeTabBundleOrders } from './rules/tabs';
import type { OrdersTabBundle } from './types';

const NEWEST = { scope: 'all', view: 'kitchen', limit: PAGE_SIZE };

/** What a list asks for to get orders of every status: the ended ones show too. */
export const EVERY_ORDER = {
  ...NEWEST,
  status: 'pending,assigned,confirmed,preparing,ready,served,completed,cancelled',
};

/** The orders of the last hours, sorted into the tabs. An older server doesn't sort them: then it is done here. */
export async function fetchOrdersTabBundleData(hoursAgo: number): Promise<OrdersTabData> {
  const params = { ...NEWEST, hoursAgo };
  const bundle =
    (await askForBundle(orderAPI.getOrdersTab(params), hoursAgo)) ??
    (await askForBundle(apiClient.get('/orders/tab', { params }), hoursAgo)) ??
    (await buildBundle(hoursAgo));
  return { bundle, allOrders: mergeTabBundleOrders(bundle) };
}

async function buildBundle(hoursAgo: number): Promise<OrdersTabBundle> {
  const { data } = await orderAPI.getOrdersList({ ...EVERY_ORDER, hoursAgo });
  return buildOrdersTabBundleFromList(readOrderList(data), hoursAgo);
}

/** Null when the server doesn't know the route. */
async function askForBundle(
  request: Promise<AxiosResponse>,
  hoursAgo: number,
): Promise<OrdersTabBundle | null> {
  try {
    return readBundle((await request).data, hoursAgo);
  } catch (error) {
    if (isRouteMissing(error)) return null;
    throw error;
  }
}

/** An older server takes the route's last word for an order's id. */
function isRouteMissing(error: unknown): boolean {
  const status = getHttpStatus(error);
  if (status === 404 || status === 400) return true;
  return /Invalid _id|not found/i.test(getServerMessage(error));
}

function readBundle(body: unknown, hoursAgo: number): OrdersTabBundle | null {
  if (!isRecord(body) || !isRecord(body.categories)) return null;
  const { categories, counts } = body as unknown as Partial<OrdersTabBundle>;
  const category = (key: keyof OrdersTabBundle['categories']) => ({
    data: readOrderList(categories?.[key]),
    count: categories?.[key]?.count ?? 0,
  });
  return {
    hoursAgo: Number(body.hoursAgo ?? hoursAgo),
    counts: counts ?? { 'dine-in': 0, counter: 0, qr: 0, total: 0 },
    categories: { 'dine-in': category('dine-in'), counter: category('counter'), qr: category('qr') },
  };
}
