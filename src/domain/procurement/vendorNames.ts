import { restaurantOf } from '@/server/session/authUser';
import type { AuthUser } from '@/server/session/user';
import { readText } from '@/utils/serverValues';
import type { PurchaseVendor } from './types';

export const vendorDisplayName = (vendor: Pick<PurchaseVendor, 'name'> | null): string =>
  vendor ? vendor.name || 'Vendor' : '—';

/** For a choice among vendors: where some have the same name, their phone numbers tell them apart. */
export function vendorChoices(vendors: readonly PurchaseVendor[]): { value: string; label: string }[] {
  const nameOf = ({ name }: PurchaseVendor) => name.toLowerCase();
  return vendors.map((vendor) => {
    const isAlone = vendors.every((other) => other === vendor || nameOf(other) !== nameOf(vendor));
    const { _id, name, phone } = vendor;
    return { value: _id, label: isAlone || !phone ? name : `${name} · ${phone}` };
  });
}

export const vendorGstin = (vendor: PurchaseVendor | null): string | undefined =>
  vendor?.gstin.trim() || undefined;

/** How the restaurant signs what it sends to vendors. */
export const restaurantDisplayName = (user: AuthUser | null): string =>
  readText(restaurantOf(user)?.name) || 'Our Restaurant';

/** What people know an order by: the end of its id. */
export const purchaseOrderShortId = (id: string): string => id.slice(-8).toUpperCase() || '—';
