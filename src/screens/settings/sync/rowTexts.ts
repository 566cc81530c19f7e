/*
 * Builds the one-line titles for orders, requests, deliveries and refused changes. The title of a
 * refused change is chosen by its kind: requests and deliveries reuse the builders for those, and
 * what remains is a write to a table, worded by what it did there.
 */
import type { OfflineOrderEntry } from '@/domain/checkout/types';
import type { Delivery } from '@/domain/procurement/deliveries';
import { purchaseOrderShortId } from '@/domain/procurement/vendorNames';
import type { RefusedChange } from '@/domain/sync/refusals';
import { cachedTableNumber } from '@/domain/tables/cachedTables';
import type { TranslationTable } from '@/i18n';
import { formatMsg } from '@/i18n/formatMsg';
import { formatRupees } from '@/utils/money';
import { readText } from '@/utils/serverValues';

/** "Dine-in · Meera · ₹420". */
export function orderTitle({ payload }: Pick<OfflineOrderEntry, 'payload'>): string {
  // Tolerates an entry without a payload or with fields missing: with nothing known the title is
  // just "Order".
  const { orderType, customerName, totalAmount }: Partial<OfflineOrderEntry['payload']> = payload ?? {};
  const type = String(orderType ?? 'order');
  return [
    type.charAt(0).toUpperCase() + type.slice(1),
    readText(customerName),
    typeof totalAmount === 'number' ? `₹${Math.round(totalAmount)}` : '',
  ]
    .filter(Boolean)
    .join(' · ');
}

/** "PUT restaurant": what support asks for. */
export function mutationTitle({ method, url }: { method?: string; url?: string }): string {
  // The query is cut off first. `split` returns at least one element, which is why the `!` holds
  // even for an empty url.
  const path = (url ?? '').split('?')[0]!;
  // Keeps the last two non-empty segments: "/v1/menu/items/?page=2" becomes "menu/items".
  const end = path.split('/').filter(Boolean).slice(-2).join('/');
  // A url of "/" has no segments and shows as "/"; without url and method the result is "POST
  // request".
  return `${(method || 'POST').toUpperCase()} ${end || path || 'request'}`;
}

export const deliveryTitle = ({ orderId }: Pick<Delivery, 'orderId'>, t: TranslationTable): string =>
  formatMsg(t.poDeliveryTitle, { number: purchaseOrderShortId(orderId) });

export function refusalTitle(change: RefusedChange, t: TranslationTable): string {
  if (change.kind === 'request') return mutationTitle(change.write);
  if (change.kind === 'delivery') return deliveryTitle(change.write, t);
  const { write } = change;
  // The number comes from the tables cached on the device, so a table that isn't found there shows
  // as "?".
  const table = cachedTableNumber(write.tableId) || '?';
  if (write.kind === 'pay')
    return formatMsg(t.pendingSyncTablePay, { amount: formatRupees(write.amount), table });
  // Any kind other than "pay" and "free" gets the text about lines.
  return formatMsg(write.kind === 'free' ? t.pendingSyncTableFree : t.pendingSyncTableLines, { table });
}
