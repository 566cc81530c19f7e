import { changeRecord } from '@/server/cache/overlay';
import { defineWrites } from '@/server/offline/writeKinds';
import { readVendor } from './readRecords';
import type { PurchaseOrder } from './types';

const asSent = (order: PurchaseOrder): PurchaseOrder =>
  order.status === 'draft' ? { ...order, status: 'sent' } : order;

const orders = { shownIn: ['inventory', 'purchases'] };
const vendors = { shownIn: ['inventory', 'vendors'] };

/* Goods that arrive, and their bills, are none of these: `deliveries.ts` keeps them itself. */
defineWrites(
  { route: 'POST /purchases', ...orders },
  {
    route: 'POST /purchases/:id/send',
    ...orders,
    show: (answer, { params: { id = '' } }) => changeRecord(answer, id, asSent),
  },
  { route: 'POST /purchase-entries', shownIn: ['inventory', 'purchase-entries'] },
  { route: 'POST /vendors', ...vendors },
  { route: 'PUT /vendors/:id', ...vendors, read: readVendor },
  { route: 'DELETE /vendors/:id', ...vendors },
);
