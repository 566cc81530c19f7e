import { goneIsDone } from '@/server/http/errors';
import { entityId } from '@/utils/ids';
import { unwrapOne } from '@/utils/serverValues';
import { purchaseAPI, purchaseEntryAPI, vendorAPI } from './api';
import type { PurchaseEntry, PurchaseOrderCreateRequest, Vendor, VendorSaveRequest } from './types';

/*
 * Writes of orders, bills and vendors, for `useWrite`. `writeKinds.ts` tells where they show. Goods that arrive go through
 * `deliveries.ts`.
 */

const newId = ({ data }: { data: unknown }): string => entityId(unwrapOne(data));

/** Resolves with the new order's id; '' when the server didn't tell it. */
export const createOrder = async (body: PurchaseOrderCreateRequest, key?: string): Promise<string> =>
  newId(await purchaseAPI.create(body, key));

/** Notes that the vendor has the order. */
export async function sendOrder(id: string, key?: string): Promise<void> {
  await purchaseAPI.send(id, key);
}

/** A bill typed by hand. Resolves with its id; '' when the server didn't tell it. */
export const createEntry = async (body: PurchaseEntry, key?: string): Promise<string> =>
  newId(await purchaseEntryAPI.create(body, key));

export async function createVendor(body: VendorSaveRequest, key?: string): Promise<void> {
  await vendorAPI.create(body, key);
}

/** `body` has only the changed members: a colleague may have set the others. `seen`: the vendor as the form began. */
export async function updateVendor(seen: Vendor, body: VendorSaveRequest, key?: string): Promise<void> {
  await vendorAPI.update(seen._id, body, key, seen);
}

export const deleteVendor = (id: string, key?: string): Promise<void> =>
  goneIsDone(vendorAPI.delete(id, key));
