import { currentTexts } from '@/i18n/currentTexts';
import { changeRecord } from '@/server/cache/overlay';
import { refetchLists } from '@/server/cache/refetchLists';
import { defineWrites } from '@/server/offline/writeKinds';
import { formatRupees } from '@/utils/money';
import { listOf } from '@/utils/serverValues';
import { purchaseOrderShortId } from './orderLabels';
import { readEntry, readVendor } from './readRecords';
import type { PurchaseOrder } from './types';

const asSent = (order: PurchaseOrder): PurchaseOrder =>
  order.status === 'draft' ? { ...order, status: 'sent' } : order;

const orders = { shownIn: ['inventory', 'purchases'] };
const vendors = { shownIn: ['inventory', 'vendors'] };

/* Goods that arrive, and their bills, aren't here: `deliveries.ts` keeps them itself. */
defineWrites(
  {
    route: 'POST /purchases',
    ...orders,
    // The ingredients too: one that was changed meanwhile may be why the order was refused.
    refresh: () => refetchLists(orders.shownIn, 'raw-materials'),
    words({ body }) {
      const { poDetailTitle, poItemsLabel } = currentTexts();
      return `${poDetailTitle} · ${listOf(body.items).length} ${poItemsLabel}`;
    },
  },
  {
    route: 'POST /purchases/:id/send',
    ...orders,
    show: (answer, { params: { id = '' } }) => changeRecord(answer, id, asSent),
    words: ({ params: { id = '' } }) => `${currentTexts().poSend} · ${purchaseOrderShortId(id)}`,
  },
  {
    route: 'POST /purchase-entries',
    shownIn: ['inventory', 'purchase-entries'],
    isOfItsDay: true,
    words({ body }) {
      const { supplierName, summary } = readEntry(body);
      const parts = [currentTexts().peDetailTitle, supplierName, formatRupees(summary.grandTotal)];
      return parts.filter(Boolean).join(' · ');
    },
  },
  { route: 'POST /vendors', ...vendors },
  { route: 'PUT /vendors/:id', ...vendors, read: readVendor },
  { route: 'DELETE /vendors/:id', ...vendors },
);
