/*
 * Reads and writes purchase orders, vendors and vendors' bills over HTTP. Records that are read
 * pass through a reader from `readRecords`, so callers get typed objects instead of raw replies;
 * orders and bills are listed by the page, vendors in a single request. Writes hand the caller's
 * key to `asWrite`, directly or through `asDelivery`, and return the client's response as it is.
 */
import { apiClient } from '@/server/http/client';
import { asWrite } from '@/server/http/idempotency';
import { apiPath } from '@/server/http/path';
import { type PagedReply, unwrapList, unwrapOne, unwrapPaginated } from '@/utils/serverValues';
import { readEntry, readOrder, readVendor } from './readRecords';
import type {
  PurchaseEntry,
  PurchaseOrder,
  PurchaseOrderCreateRequest,
  PurchaseReceiveRequest,
  SavedPurchaseEntry,
  Vendor,
  VendorSaveRequest,
} from './types';

/* Without a network, writes wait in the general queue; deliveries don't, for `deliveries.ts` keeps them itself. */

const asDelivery = (key: string) => asWrite(key, { __skipOfflineQueue: true, __isRepeated: true });

export interface PageParams {
  page?: number;
  limit?: number;
}

/**
 * The caller's params are spread after the default, so a limit of 50 replaces 20, and so does one
 * passed explicitly as undefined.
 */
async function readPage<Row>(path: string, params: PageParams, read: (sent: unknown) => Row) {
  const { data } = await apiClient.get(path, { params: { limit: 20, ...params }, timeout: 20_000 });
  const reply = unwrapPaginated(data, params.page);
  return { ...reply, items: reply.items.map(read) };
}

/** Forms wait for it, and deliveries. */
async function readOne<Row extends { _id: string }>(
  path: string,
  timeout: number,
  read: (sent: unknown) => Row,
): Promise<Row> {
  const record = read(unwrapOne((await apiClient.get(path, { timeout, __goesAtOnce: true })).data));
  // A record without an id rejects the call, so that neither a form nor a delivery goes on with an
  // empty one.
  if (!record._id) throw new Error('No record');
  return record;
}

export const purchaseAPI = {
  list: (params: PageParams & { status?: string } = {}): Promise<PagedReply<PurchaseOrder>> =>
    readPage('/purchases', params, readOrder),
  get: (id: string): Promise<PurchaseOrder> => readOne(apiPath`/purchases/${id}`, 15_000, readOrder),
  create: (body: PurchaseOrderCreateRequest, key?: string) =>
    apiClient.post('/purchases', body, asWrite(key)),
  send: (id: string, key?: string) => apiClient.post(apiPath`/purchases/${id}/send`, {}, asWrite(key)),
  // The key is required, unlike in `create` and `send`: whoever keeps the delivery has to bring it
  // along.
  receive: (id: string, body: PurchaseReceiveRequest, key: string) =>
    apiClient.post(apiPath`/purchases/${id}/receive`, body, asDelivery(key)),
};

export const vendorAPI = {
  list: async (): Promise<Vendor[]> => {
    const { data } = await apiClient.get('/vendors', { params: { limit: 2000 }, timeout: 15_000 });
    return unwrapList(data).map(readVendor);
  },
  get: (id: string): Promise<Vendor> => readOne(apiPath`/vendors/${id}`, 12_000, readVendor),
  create: (body: VendorSaveRequest, key?: string) => apiClient.post('/vendors', body, asWrite(key)),
  // `seen` is the vendor as the caller knew it; it travels in the request's options, not in the
  // body.
  update: (id: string, body: VendorSaveRequest, key?: string, seen?: Vendor) =>
    apiClient.put(apiPath`/vendors/${id}`, body, asWrite(key, { __seen: seen })),
  delete: (id: string, key?: string) => apiClient.delete(apiPath`/vendors/${id}`, asWrite(key)),
};

export const purchaseEntryAPI = {
  list: (params: PageParams = {}): Promise<PagedReply<SavedPurchaseEntry>> =>
    readPage('/purchase-entries', params, readEntry),
  get: (id: string): Promise<SavedPurchaseEntry> =>
    readOne(apiPath`/purchase-entries/${id}`, 15_000, readEntry),
  // Goes to the same path as `createDelivered`; only the options differ, so this bill may wait in
  // the general queue.
  create: (body: PurchaseEntry, key?: string) => apiClient.post('/purchase-entries', body, asWrite(key)),
  /** The bill of a delivery. */
  createDelivered: (body: PurchaseEntry, key: string) =>
    apiClient.post('/purchase-entries', body, asDelivery(key)),
};
