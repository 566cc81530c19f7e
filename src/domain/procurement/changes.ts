import type { InfiniteData } from '@tanstack/react-query';
import { changeCachedData } from '@/server/cache/cachedRows';
import { refetchLists } from '@/server/cache/refetchLists';
import { showWhileSaving } from '@/server/cache/showWhileSaving';
import { getHttpStatus, isOfflineQueuedError } from '@/server/http/errors';
import { entityId } from '@/utils/ids';
import { type PagedReply, unwrapOne } from '@/utils/serverValues';
import { purchaseAPI, purchaseEntryAPI, vendorAPI } from './api';
import type {
  PurchaseEntry,
  PurchaseOrder,
  PurchaseOrderCreateRequest,
  Vendor,
  VendorSaveRequest,
} from './types';
import { asSent } from './waitingWrites';

/* Writes of orders, bills and vendors, for `useWrite`. Goods that arrive go through `deliveries.ts`. */

const newId = ({ data }: { data: unknown }): string => entityId(unwrapOne(data));

const refetchOrders = (): void => refetchLists(['inventory', 'purchases'], ['inventory', 'purchase']);

/** Resolves with the new order's id; '' when the server didn't tell it. */
export async function createOrder(body: PurchaseOrderCreateRequest, key?: string): Promise<string> {
  const reply = await purchaseAPI.create(body, key);
  refetchOrders();
  return newId(reply);
}

function showAsSent(id: string): void {
  const change = (order: PurchaseOrder) => (order._id === id ? asSent(order) : order);
  changeCachedData(['inventory', 'purchase', id], (order) => change(order as PurchaseOrder));
  changeCachedData(['inventory', 'purchases'], (data) => {
    const { pages, pageParams } = data as InfiniteData<PagedReply<PurchaseOrder>>;
    return { pages: pages.map((page) => ({ ...page, items: page.items.map(change) })), pageParams };
  });
}

/** Notes that the vendor has the order. */
export async function sendOrder(id: string, key?: string): Promise<void> {
  await purchaseAPI.send(id, key).catch((error) => {
    if (isOfflineQueuedError(error)) showAsSent(id);
    throw error;
  });
  showAsSent(id);
  refetchOrders();
}

/** A bill typed by hand. Resolves with its id; '' when the server didn't tell it. */
export async function createEntry(body: PurchaseEntry, key?: string): Promise<string> {
  const reply = await purchaseEntryAPI.create(body, key);
  refetchLists(['inventory', 'purchase-entries']);
  return newId(reply);
}

const VENDORS = ['inventory', 'vendors'];

export async function createVendor(body: VendorSaveRequest, key?: string): Promise<void> {
  await vendorAPI.create(body, key);
  refetchLists(VENDORS);
}

/** Send the changed members alone: a colleague may have set the others meanwhile. */
export async function updateVendor(id: string, body: VendorSaveRequest, key?: string): Promise<void> {
  const show = (vendors: Vendor[]) =>
    vendors.map((vendor) => (vendor._id === id ? { ...vendor, ...body } : vendor));
  await showWhileSaving(VENDORS, show, () => vendorAPI.update(id, body, key));
  refetchLists(VENDORS);
}

/** One that a colleague has deleted is gone too. */
export async function deleteVendor(id: string, key?: string): Promise<void> {
  const show = (vendors: Vendor[]) => vendors.filter(({ _id }) => _id !== id);
  await showWhileSaving(VENDORS, show, () =>
    vendorAPI.delete(id, key).catch((error) => {
      if (getHttpStatus(error) !== 404) throw error;
    }),
  );
  refetchLists(VENDORS);
}
