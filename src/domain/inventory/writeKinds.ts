import { changeRecord } from '@/server/cache/overlay';
import { defineWrites, type MeantChange } from '@/server/offline/writeKinds';
import { textOf } from '@/utils/serverValues';
import { MASTERS } from './masters/queries';
import { readMaster } from './masters/readRecords';
import { exactStockAmount } from './quantities';
import { readMaterial } from './readMaterial';
import { refreshStock } from './refreshStock';
import type { RawMaterial } from './types';

function showAdjustment(answer: unknown, { params: { id = '' }, body }: MeantChange): unknown {
  const quantity = Number(body.quantity) || 0;
  const change = body.type === 'reduce' ? -quantity : quantity;
  return changeRecord<RawMaterial>(answer, id, (material) => {
    const { currentStock = 0 } = material;
    // The server doesn't let stock fall below 0.
    return { ...material, currentStock: Math.max(0, Number((currentStock + change).toFixed(6))) };
  });
}

/** No refetch of all ingredients after a write: `changes.ts` shows the new one from the reply. */
const isTold = () => true;

const shown = { shownIn: ['raw-materials'], refresh: refreshStock };
const masters = { shownIn: MASTERS };
const library = '/inventory-masters/library';

defineWrites(
  { route: 'POST /raw-materials', ...shown, isWhole: isTold },
  { route: 'PUT /raw-materials/:id', ...shown, read: readMaterial },
  { route: 'DELETE /raw-materials/:id', ...shown },
  {
    route: 'POST /raw-materials/:id/adjust-stock',
    ...shown,
    show: showAdjustment,
    isWhole: isTold,
    isOfItsDay: true,
    words({ body: { type, quantity, unit, reason } }) {
      const amount = exactStockAmount(Number(quantity), textOf(unit));
      return [`${type === 'reduce' ? '−' : '+'}${amount}`, textOf(reason)].filter(Boolean).join(' · ');
    },
  },
  { route: 'POST /inventory-masters/seed', ...masters },
  { route: `POST ${library}/install`, refresh: refreshStock },
  { route: `POST ${library}/import-selected`, refresh: refreshStock },
  { route: `POST ${library}/apply`, refresh: refreshStock },
  { route: `POST ${library}/apply-batch`, refresh: refreshStock },
  { route: 'POST /inventory-masters/:type', ...masters },
  {
    route: 'PUT /inventory-masters/:type/:id',
    ...masters,
    read: (record, { type = '' }) => readMaster(type, record),
  },
  { route: 'DELETE /inventory-masters/:type/:id', ...masters },
  // Changes of recipes never wait for the network: see `recipes/api.ts`.
  { route: 'POST /ingredient-mappings', refresh: refreshStock },
  { route: 'DELETE /ingredient-mappings/:id', refresh: refreshStock },
);
